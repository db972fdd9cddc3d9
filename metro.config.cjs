const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { writePageScript } = require('./scripts/pageScript.cjs');
const { splitForBrowsers } = require('./scripts/webFiles.cjs');

writePageScript();
splitForBrowsers();

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm');

// A module runs when its first use comes: the first screen doesn't wait for what later ones need.
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });

// The gallery and the measurements show something else in the place of the wallet.
if (process.env.START) {
  const start = join(__dirname, process.env.START);
  config.resolver.resolveRequest = (context, name, platform) =>
    context.resolveRequest(context, name === '@/app/start' ? start : name, platform);
}

module.exports = config;
