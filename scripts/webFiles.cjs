/**
 * Puts the wallet for browsers into few files. The first holds what `index.ts` imports, and what that imports; the second
 * everything that is imported later, with `import()`. A library that serves one such import alone gets a file of its own.
 * Left to itself, Expo puts into the first load whatever any two later imports share, which is most of a wallet.
 */
const { precomputeChunkFilenames } = require('@expo/metro-config/build/serializer/computeChunkFilenames');
const serializer = require('@expo/metro-config/build/serializer/serializeChunks');

const { Chunk, graphToSerialAssetsAsync: splitLikeExpo } = serializer;

const importsOf = (module, graph, isLater) =>
  [...module.dependencies.values()]
    .filter(({ data }) => Boolean(data.data.asyncType) === isLater)
    .flatMap(({ absolutePath }) => graph.dependencies.get(absolutePath) ?? []);

function withImports(module, graph) {
  const found = new Set([module]);
  for (const one of found) for (const imported of importsOf(one, graph, false)) found.add(imported);
  return found;
}

/** Answers lists of modules, each with what `import()` names in it. */
function sortModules(entry, graph) {
  const first = withImports(entry, graph);
  const targets = new Set([...graph.dependencies.values()].flatMap((module) => importsOf(module, graph, true)));
  const later = [...targets]
    .filter((target) => !first.has(target))
    .map((target) => ({ target, modules: [...withImports(target, graph)].filter((module) => !first.has(module)) }));

  const uses = new Map();
  for (const { modules } of later) for (const module of modules) uses.set(module, (uses.get(module) ?? 0) + 1);
  const isAlone = ({ target, modules }) =>
    target.path.includes('node_modules') && modules.every((module) => uses.get(module) === 1);
  const shared = later.filter((one) => !isAlone(one));
  return {
    first,
    files: [
      ...later.filter(isAlone).map(({ target, modules }) => ({ targets: [target], modules })),
      { targets: shared.map(({ target }) => target), modules: shared.flatMap(({ modules }) => modules) },
    ],
  };
}

async function split(config, chunkOptions, entryFile, preModules, graph, options) {
  const exported = await splitLikeExpo(config, chunkOptions, entryFile, preModules, graph, options);
  if (!chunkOptions.splitChunks) return exported;

  const entry = graph.dependencies.get(entryFile);
  const { first, files } = sortModules(entry, graph);
  const start = new Chunk(entryFile, new Set([entry]), graph, options, false, false, true);
  for (const module of preModules) start.preModules.add(module);
  start.deps = first;
  const chunks = new Set([start]);
  for (const { targets, modules } of files) {
    if (targets.length === 0) continue;
    const name = targets.length === 1 ? targets[0].path : '/wallet.js';
    const chunk = new Chunk(name, new Set(targets), graph, options, true);
    chunk.deps = new Set(modules);
    chunks.add(chunk);
  }
  const chunksByPath = new Map([...chunks].flatMap((chunk) => [...chunk.deps].map(({ path }) => [path, chunk])));
  const filenames = precomputeChunkFilenames({
    chunks,
    chunksByPath,
    serializerConfig: config.serializer,
    recomputeChunkNames: Boolean(options.serializerOptions?.exporting),
  });
  const scripts = await Promise.all(
    [...chunks].map((chunk) => chunk.serializeToAssetsAsync(config.serializer, chunksByPath, filenames, chunkOptions)),
  );
  const others = exported.artifacts.filter(({ type }) => type !== 'js' && type !== 'map');
  return { ...exported, artifacts: [...scripts.flat(), ...others] };
}

/** To be called before Expo builds anything. */
exports.splitForBrowsers = () => {
  serializer.graphToSerialAssetsAsync = split;
};
