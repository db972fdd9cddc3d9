/**
 * Puts the wallet for browsers into few files. A small one runs while the others are on their way: src/app/early.ts and
 * what it imports. The next holds what `index.ts` imports besides, and what that imports; the third everything that is
 * imported later, with `import()`. A library that serves one such import alone gets a file of its own.
 * Left to itself, Expo puts into the first load whatever any two later imports share, which is most of a wallet.
 */
const { join } = require('node:path');
const { precomputeChunkFilenames } = require('@expo/metro-config/build/serializer/computeChunkFilenames');
const serializer = require('@expo/metro-config/build/serializer/serializeChunks');

const { Chunk, graphToSerialAssetsAsync: splitLikeExpo } = serializer;

const EARLY = join(__dirname, '../src/app/early.ts');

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

/** It runs first, and brings what every file needs. */
function takeOut(module, start, graph, options) {
  const chunk = new Chunk(module.path, new Set([module]), graph, options, false, false, true);
  chunk.deps = withImports(module, graph);
  chunk.preModules = start.preModules;
  start.preModules = new Set();
  start.deps = new Set([...start.deps].filter((one) => !chunk.deps.has(one)));
  start.requiredChunks.add(chunk);
  return chunk;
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
  const early = graph.dependencies.get(EARLY);
  // Whatever else stands in the place of the wallet has none.
  if (early) chunks.add(takeOut(early, start, graph, options));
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
