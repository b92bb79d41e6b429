const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// Escaped, every Cyrillic letter takes six bytes instead of two.
config.transformer.minifierConfig.output.ascii_only = false;

// Build settings are written into the cached code, so a build would otherwise get those of the one before it.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

// Builds come and go in there while Metro is watching.
config.resolver.blockList.push(/^\.cache([\\/]|$)/);

module.exports = config;
