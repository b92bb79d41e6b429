module.exports = (api) => ({
  presets: ['babel-preset-expo'],
  // Tests restart the app by importing its modules afresh, which needs import() to go through Jest's registry.
  plugins: api.env('test') ? ['dynamic-import-node'] : [],
});
