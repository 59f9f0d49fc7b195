/** The club brand's logo on a transparent ground. */
export { default as BRAND_LOGO } from './brennick-logo-main.png'
