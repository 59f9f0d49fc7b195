/** From «а» to «я». */
const LATIN = 'a b v g d e zh z i y k l m n o p r s t u f kh ts ch sh shch  y  e yu ya'.split(' ')

/** A Russian name as it is written where there are Latin letters only. */
export const inLatin = (name: string) =>
  name.replace(/[а-яё]/gi, (letter) => {
    const small = letter.toLowerCase()
    const latin = LATIN[small.charCodeAt(0) - 0x430] ?? 'e'
    return letter === small ? latin : latin.charAt(0).toUpperCase() + latin.slice(1)
  })
