// Pages that links open in a browser. The program itself fetches nothing from them.

/** `WEB_APP_URL` of `env.js` wins over it. */
export const DEFAULT_WEB_APP_URL = 'https://app.example.com/'
export const productInfoUrl = 'https://www.example.com/product-information'
export const learningPortalUrl = 'https://learning.example.com/'
export const productPageUrl = 'https://www.example.com/products/system-manager'
export const productFinderUrl = 'https://www.example.com/product-finder/'
export const cloudPortalUrl = 'https://cloud.example.com/'
export const eulaUrl = 'https://www.example.com/licence-agreement'
export const securityInfoUrl = 'https://www.example.com/security'
export const faqUrl = 'https://www.example.com/faq'
export const browserEndOfSupportUrl = 'https://www.example.com/browser-support'
export const privateNetworkAccessUrl = 'https://www.example.com/private-network-access'
export const SECURITY_ADVICE_URL = 'https://www.example.com/security/advice'
