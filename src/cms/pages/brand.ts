/** What the platform's clubs play under, where a text needs a name before anybody has written one. */
export const BRAND = 'ZVR'
export const BRAND_IN_FULL = 'ZVR Poker Club'
export const SAMPLE_CONTACTS = {
  telegram: '@zvr_club',
  phone: '+7 (900) 000-00-00',
  email: 'info@zvr.example',
}
