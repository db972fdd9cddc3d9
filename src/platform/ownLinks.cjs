/** Used by `expo prebuild`: makes phones open links on the wallet's own domain in the app. */
const { WEB_DOMAIN } = require('../config/settings.json');

module.exports = (config) => ({
  ...config,
  ios: { ...config.ios, associatedDomains: [`applinks:${WEB_DOMAIN}`] },
  android: {
    ...config.android,
    intentFilters: [
      {
        action: 'VIEW',
        autoVerify: true,
        data: [{ scheme: 'https', host: WEB_DOMAIN }],
        category: ['BROWSABLE', 'DEFAULT'],
      },
    ],
  },
});
