// What `import()` calls in a browser: see metro.config.js.
const importLater = require('expo/src/async-require/asyncRequireModule');

module.exports = Object.assign(async (...call) => {
  // Fetched once, and again after a failure.
  if (globalThis.sharedScriptPath) await globalThis.__loadBundleAsync(globalThis.sharedScriptPath);
  return importLater(...call);
}, importLater);
