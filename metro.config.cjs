const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { writePageScript } = require('./scripts/pageScript.cjs');
const { splitForBrowsers } = require('./scripts/webFiles.cjs');

writePageScript();
splitForBrowsers();

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('woff2');

// Runs a module only when it is first used, so that the first screen doesn't wait for modules that later screens need.
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });

const { START } = process.env;
config.resolver.resolveRequest = (context, name, platform) => {
  // `npm run gallery` and some benchmarks start another page instead of the wallet.
  if (START && name === '@/app/start') return context.resolveRequest(context, join(__dirname, START), platform);
  // Redux Toolkit loads immer with `import` and with `require`. Without this line, the bundle would contain both builds
  // of immer.
  if (name === 'immer') return context.resolveRequest({ ...context, isESMImport: true }, name, platform);
  return context.resolveRequest(context, name, platform);
};

module.exports = config;
