/** Signs without a width, which come along with copied numbers and names. */
const UNSEEN = /[\u00ad\u200b\u200e\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g

/** Halves of signs that were cut, and signs for machines: no database takes them. */
const UNREADABLE = /\p{Cs}|(?!\s)\p{Cc}/gu

/** A text as it looks: also «й» that was written as two signs is one. */
export const withoutUnseen = (text: string) => text.normalize().replace(UNSEEN, '').replace(UNREADABLE, '')
