/*
 * Builds, as one string, a page that plays Telegram: a form for choosing who opens the mini app
 * and, once there is a launch, a phone with the app in an iframe. The server only fills in the
 * template; the rest is done by the script inside it, which offers a `webApp` object on the outer
 * window and keeps its state in `listeners` and `hasBack`. The form has no action, so sending it
 * loads the same address with the choices as its query, and `close` loads it again without them.
 * `fields` is inserted as it stands and has to be finished HTML.
 */
import { platformName } from '../../../../src/core/site/platform-name.ts'
import { quote } from './stand-in.ts'

/**
 * The whole object is written into the page's script as JSON, so it can hold only what survives
 * that, and whoever opens the page can read it.
 */
interface Launch {
  /** The page of the mini app. */
  place: string
  /**
   * Reaches the app in two ways: as `webApp.initData` and as `tgWebAppData` in the fragment of the
   * iframe's address. It is a query string itself, so URLSearchParams encodes it once more as a
   * single value. When it is empty, the fragment goes without it.
   */
  initData: string
  /** The data come a moment after the page. */
  isLate: boolean
  /**
   * Handed on unchanged as `themeParams`; the colours of the surrounding page don't depend on it.
   */
  theme: Record<string, string>
}

/** Telegram's window with the mini app inside, and above it what it is opened with. */
export const drawTelegram = (fields: string, launch: Launch | null) => `<!doctype html>
<html lang="ru">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Пробный Telegram</title>
<style>
  :root { color-scheme: dark }
  * { box-sizing: border-box }
  body { margin: 0; min-height: 100dvh; display: grid; justify-content: center; align-content: start; gap: 12px;
    background: #0e1621; color: #f5f5f5; font: 16px/1.4 sans-serif }
  header { padding: 16px 16px 0; max-width: 390px }
  h1 { margin: 0; font-size: 20px }
  p { margin: 4px 0 0; color: #a8b5c2 }
  form { display: grid; grid-template-columns: 1fr 1fr; gap: 8px; padding: 0 16px; width: min(100vw, 390px) }
  label { display: grid; gap: 4px; color: #a8b5c2; font-size: 14px }
  select, button { min-height: 44px; border: 1px solid #2b5278; border-radius: 8px; background: #17212b;
    color: #f5f5f5; font: inherit }
  form button { grid-column: 1 / -1; border: 0; background: #5288c1; color: #0e1621; font-weight: 700 }
  #phone { position: relative; display: flex; flex-direction: column; width: min(100vw, 390px);
    height: min(100dvh, 844px); background: #000 }
  #bar { display: flex; align-items: center; gap: 8px; height: 52px; padding: 0 8px }
  #bar button { padding: 0 16px; border: 0; border-radius: 22px; background: rgb(60 60 60 / 70%) }
  [data-fullscreen] #bar { position: absolute; inset: 0 0 auto; pointer-events: none }
  [data-fullscreen] #bar * { pointer-events: auto }
  [data-fullscreen] b { visibility: hidden }
  iframe { flex: 1; width: 100%; border: 0 }
  output { padding: 0 16px 16px; min-height: 24px; max-width: 390px; overflow-wrap: anywhere; color: #a8b5c2 }
  @media (max-width: 899px) {
    body:has(#phone) > :not(#phone) { display: none }
    #phone { height: 100dvh; width: 100vw }
  }
  @media (min-width: 900px) {
    body { grid-template-columns: 390px 390px; align-content: center }
    #phone { grid-column: 2; grid-row: 1 / span 4; border-radius: 24px; overflow: hidden }
  }
</style>
<header>
  <h1>Пробный Telegram</h1>
  <p>Это не Telegram: бот платформы здесь ещё не настроен. Выберите, кто откроет мини-приложение.</p>
</header>
<form>
${fields}
<button>Открыть мини-приложение</button>
</form>
<output></output>
${launch ? drawPhone(launch) : ''}
</html>`

const drawPhone = (launch: Launch) => `<section id="phone">
  <div id="bar"><button type="button">Закрыть</button><b>${quote(platformName())}</b></div>
</section>
<script>
  const launch = ${JSON.stringify(launch).replaceAll('<', '\\u003c')}
  const [phone, button, told] = ['#phone', '#bar button', 'output'].map((one) => document.querySelector(one))
  const tell = (words) => { told.textContent = words }
  const listeners = { back: [] }
  const emit = (name) => { for (const listener of listeners[name] ?? []) listener() }
  const hear = (name, listener) => (listeners[name] ??= []).push(listener)
  const forget = (name, listener) => { listeners[name] = (listeners[name] ?? []).filter((one) => one !== listener) }
  let hasBack = false
  const showBack = (shown) => { hasBack = shown; button.textContent = shown ? 'Назад' : 'Закрыть' }
  const open = (address) => { tell('Открыто вне мини-приложения: ' + address); window.open(address, '_blank', 'noopener') }

  window.webApp = {
    version: '8.0',
    platform: 'local',
    initData: launch.isLate ? '' : launch.initData,
    themeParams: launch.theme,
    isExpanded: false,
    safeAreaInset: { top: 0, right: 0, bottom: 16, left: 0 },
    contentSafeAreaInset: { top: 0, right: 0, bottom: 0, left: 0 },
    ready() {},
    expand() { this.isExpanded = true; emit('viewportChanged') },
    close() { location.search = '' },
    requestFullscreen() {
      phone.dataset.fullscreen = ''
      this.contentSafeAreaInset = { ...this.contentSafeAreaInset, top: 52 }
      emit('contentSafeAreaChanged')
    },
    disableVerticalSwipes() {},
    setHeaderColor(color) { phone.style.background = color },
    setBackgroundColor() {},
    BackButton: {
      show: () => showBack(true),
      hide: () => showBack(false),
      onClick: (listener) => hear('back', listener),
    },
    HapticFeedback: {
      impactOccurred: (style) => tell('Вибрация: ' + style),
      notificationOccurred: (type) => tell('Вибрация: ' + type),
    },
    openLink: open,
    openTelegramLink: open,
    checkHomeScreenStatus: (answer) => answer('missed'),
    addToHomeScreen() { tell('Добавлено на главный экран'); emit('homeScreenAdded') },
    onEvent: hear,
    offEvent: forget,
  }
  if (launch.isLate) setTimeout(() => { webApp.initData = launch.initData }, 1500)
  button.onclick = () => (hasBack ? emit('back') : webApp.close())

  const passed = new URLSearchParams({ tgWebAppPlatform: 'local', tgWebAppVersion: '8.0' })
  if (launch.initData && !launch.isLate) passed.set('tgWebAppData', launch.initData)
  const page = document.createElement('iframe')
  page.title = 'Мини-приложение'
  page.src = launch.place + '#' + passed
  phone.append(page)
</script>`
