const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm');

if (process.env.GALLERY) {
  const gallery = join(__dirname, 'ui/gallery/Gallery.tsx');
  config.resolver.resolveRequest = (context, name, platform) =>
    context.resolveRequest(context, name === '@/app/start' ? gallery : name, platform);
}

module.exports = config;
