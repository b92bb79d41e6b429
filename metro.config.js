const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// Escaped, every Cyrillic letter takes six bytes instead of two.
config.transformer.minifierConfig.output.ascii_only = false;

module.exports = config;
