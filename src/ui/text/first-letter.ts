/** A sign with all that changes it, and what is joined to it: families and flags are made of several. */
const SIGN = /^(?:\p{RI}{2}|.[\p{M}\p{EMod}\u{e0020}-\u{e007f}]*(?:\u200d.[\p{M}\p{EMod}]*)*)/su

/** What stands for a name while there is no picture: its first letter or emoji. */
export const firstLetter = (name = '') => SIGN.exec(name.trim())?.[0].toUpperCase() ?? ''
