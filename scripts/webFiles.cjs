/**
 * Splits the wallet's web build into a few script files. The first contains `index.ts` and everything that it imports
 * statically. The second contains everything that is loaded later with `import()`. A library that only one `import()`
 * uses gets a file of its own.
 *
 * Expo's own way of splitting would put every module that two calls of `import()` share into the first file, which
 * would then contain most of the wallet.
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

/**
 * Decides which modules go into which script file. Returns the modules of the first file. For each further file,
 * returns `modules` and `targets`, the modules that an `import()` call names.
 */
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

/** Replaces Expo's function that splits the build. Call this before Expo builds anything. */
exports.splitForBrowsers = () => {
  serializer.graphToSerialAssetsAsync = split;
};
