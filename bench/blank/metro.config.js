const { resolve } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The same packages as the app's, so that only the app's own weight makes the difference.
config.watchFolders = [resolve(__dirname, '../../node_modules')];

module.exports = config;
