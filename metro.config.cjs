const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm');

// A module runs when its first use comes: the first screen doesn't wait for what later ones need.
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });

if (process.env.GALLERY) {
  const gallery = join(__dirname, 'ui/gallery/Gallery.tsx');
  config.resolver.resolveRequest = (context, name, platform) =>
    context.resolveRequest(context, name === '@/app/start' ? gallery : name, platform);
}

module.exports = config;
