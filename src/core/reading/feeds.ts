export interface Feed {
  table: string
  /** One column's condition, such as `tournament_id=eq.<id>`; without it every row counts. */
  filter?: string
  event?: '*' | 'INSERT' | 'UPDATE' | 'DELETE'
}

/** To everybody things are named by the first third of their ids, from which nobody learns the whole. */
export const shortSubject = (subject: string) =>
  subject.replace(/([\da-f]{8}-[\da-f]{4})(-[\da-f]{4}){2}-[\da-f]{12}/, '$1')

/** What a subject is a part of. The site's own texts and settings change so rarely that they are one thing. */
const thingOf = (subject: string) =>
  /^(page|settings|integrations|site):/.test(subject) ? 'site' : subject.split(':').slice(0, 2).join(':')

/** Over which channel changes of a subject come, with those of all else that belongs to the same thing. */
export function channelOf(subject: string): { name: string; feeds: Feed[] } {
  const own: Feed = { table: 'own_changes', filter: `about=eq.${thingOf(subject)}`, event: 'INSERT' }
  const open: Feed = { ...own, table: 'live_changes', filter: `about=eq.${thingOf(shortSubject(subject))}` }
  const feeds = /^(own|admin):/.test(subject) ? [own] : subject.startsWith('club:') ? [open, own] : [open]
  return { name: `live:${thingOf(subject)}`, feeds }
}
