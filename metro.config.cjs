const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { writePageScript } = require('./scripts/pageScript.cjs');
const { splitForBrowsers } = require('./scripts/webFiles.cjs');

writePageScript();
splitForBrowsers();

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm', 'woff2');

// A module runs when its first use comes: the first screen doesn't wait for what later ones need.
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });

const { START } = process.env;
config.resolver.resolveRequest = (context, name, platform) => {
  // The gallery and the measurements show something else in the place of the wallet.
  if (START && name === '@/app/start') return context.resolveRequest(context, join(__dirname, START), platform);
  // Redux Toolkit asks for it in two ways, and would get it twice.
  if (name === 'immer') return context.resolveRequest({ ...context, isESMImport: true }, name, platform);
  return context.resolveRequest(context, name, platform);
};

module.exports = config;
