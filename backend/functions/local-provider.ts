/*
 * Serves a page of sample people to choose from in place of a service's own sign-in, as long as
 * `isStoodInFor` accepts that service's credential. The query names the service in `provider` and
 * the page to return to in `redirect_uri`. The choice travels back in one of two ways: a service
 * with `lead` gets links that carry a code, one without it gets buttons that post a signed user to
 * the opening window.
 */
import { refuse, text } from './shared/reply.ts'
import { isStoodInFor, makeCode, quote, samplePeople, signWidgetUser } from './shared/telegram/stand-in.ts'

type Person = (typeof samplePeople)[number]

interface Service {
  name: string
  /** The setting of the real service: once it is there, this page is closed. */
  credential: string
  /** Where choosing a person leads; without this, the page that opened the window gets him as a message. */
  lead?(person: Person, address: URL, state: string, now: number): string
}

const services: Record<string, Service> = {
  telegram: { name: 'Telegram', credential: 'TELEGRAM_BOT_TOKEN' },
  vk: {
    name: 'VK',
    credential: 'VK_APP_SECRET',
    // Works on a copy, since the same `address` serves every person. The code is made for the
    // address as it was before `code` and `state` joined it: `/back?tab=1` with state `s` leads to
    // `/back?tab=1&code=…&state=s`.
    lead: (person, address, state, now) => {
      const target = new URL(address)
      target.searchParams.set('code', makeCode(person, address.href, now))
      if (state) target.searchParams.set('state', state)
      return target.href
    },
  },
}

/** Stands in for the sign-in page of Telegram or VK while there are no credentials for the real one. */
export default async function localProvider(request: Request): Promise<Response> {
  const { origin, searchParams } = new URL(request.url)
  const provider = text(searchParams.get('provider'))
  // A plain lookup would also find inherited names such as `constructor`.
  const service = Object.hasOwn(services, provider) ? services[provider] : undefined
  if (!service || !isStoodInFor(service.credential)) return refuse(404, 'Такой страницы входа здесь нет')
  const asked = searchParams.get('redirect_uri') ?? '/'
  // A path is resolved against this site, while a full address or one starting with `//` keeps its
  // own host and is refused below. What can't be parsed becomes null and is refused there too.
  const address = URL.canParse(asked, origin) ? new URL(asked, origin) : null
  if (address?.origin !== origin) return refuse(400, 'Вернуться можно только на этот сайт')

  const now = Math.floor(Date.now() / 1000)
  const choices = samplePeople.map((person) => {
    const label = quote(`${person.first_name} ${person.last_name}`)
    return service.lead
      ? `<a href="${quote(service.lead(person, address, searchParams.get('state') ?? '', now))}">${label}</a>`
      : `<button data-user="${quote(JSON.stringify(signWidgetUser(person, now)))}">${label}</button>`
  })
  return new Response(page(service.name, choices.join('\n')), {
    headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' },
  })
}

/**
 * `choices` goes in as markup, so whoever builds it must quote the values first. The browser
 * undoes that quoting in `dataset.user`, which is why `JSON.parse` can read it. The message
 * reaches an opener of this same origin only.
 */
const page = (service: string, choices: string) => `<!doctype html>
<html lang="ru">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Пробный вход вместо ${service}</title>
<style>
  body { margin: 0; min-height: 100vh; display: grid; place-content: center; gap: 12px; padding: 24px;
    box-sizing: border-box; background: #141414; color: #f2f2f2; font: 16px/1.5 sans-serif; text-align: center }
  p { max-width: 22rem; margin: 0 auto 12px }
  a, button { padding: 12px 24px; border: 1px solid #ff6b35; border-radius: 8px; background: none;
    color: inherit; font: inherit; text-decoration: none; cursor: pointer }
</style>
<h1>Пробный вход</h1>
<p>Это не ${service}: вход через ${service} здесь ещё не настроен. Выберите, кем войти.</p>
${choices}
<script>
  for (const button of document.querySelectorAll('button'))
    button.onclick = () => {
      opener?.postMessage({ type: 'telegram-user', user: JSON.parse(button.dataset.user) }, location.origin)
      close()
    }
</script>
</html>`
