/** By whose clock this device lives, such as Asia/Vladivostok. */
export const deviceZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone
