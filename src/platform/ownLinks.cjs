/** Plugin for `expo prebuild`. Makes phones open links to the wallet's own domain in the wallet. */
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
