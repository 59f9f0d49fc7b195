/** The site's counters and confirmations, in the order in which they are stored and listed. */
export const TRACKING_SETTINGS = [
  { key: 'google_analytics_id', description: 'ID Google Analytics для отслеживания трафика' },
  { key: 'google_tag_manager_id', description: 'ID Google Tag Manager для управления тегами' },
  { key: 'yandex_metrica_id', description: 'ID Яндекс.Метрики для российской аудитории' },
  { key: 'google_search_console_verification', description: 'Код верификации Google Search Console' },
  { key: 'yandex_webmaster_verification', description: 'Код верификации Яндекс.Вебмастер' },
  { key: 'facebook_pixel_id', description: 'ID Facebook Pixel для рекламы в Facebook' },
  { key: 'custom_head_scripts', description: 'Пользовательские скрипты в <head>' },
  { key: 'custom_body_scripts', description: 'Пользовательские скрипты в <body>' },
  { key: 'cookie_consent_enabled', description: 'Включить уведомление о cookies', isSwitch: true },
  { key: 'gdpr_compliant', description: 'GDPR совместимость', isSwitch: true },
] as const

/**
 * Follows the list above, so a key added there has to be given a value wherever TrackingValues is
 * built.
 */
export type TrackingKey = (typeof TRACKING_SETTINGS)[number]['key']
/**
 * Switches are strings too: 'true' or 'false'.
 */
export type TrackingValues = Record<TrackingKey, string>

/**
 * Text, not booleans, as every value here is kept as text.
 */
export const TRACKING_DEFAULTS = { cookie_consent_enabled: 'true', gdpr_compliant: 'true' }

/**
 * The id goes in twice, for loading the script and for configuring it. Calls made before the async
 * script arrives wait in dataLayer. The text ends with one line break, and the snippet adds the
 * free line after it.
 */
const googleAnalytics = (id: string) => `<!-- Google Analytics 4 -->
<script async src="https://www.googletagmanager.com/gtag/js?id=${id}"></script>
<script>
  window.dataLayer = window.dataLayer || [];
  function gtag(){dataLayer.push(arguments);}
  gtag('js', new Date());
  gtag('config', '${id}');
</script>
`

/**
 * The loader adds a layer parameter to its address only for a layer with another name. Here it is
 * 'dataLayer', so the id alone is sent.
 */
const googleTagManager = (id: string) => `<!-- Google Tag Manager -->
<script>(function(w,d,s,l,i){w[l]=w[l]||[];w[l].push({'gtm.start':
new Date().getTime(),event:'gtm.js'});var f=d.getElementsByTagName(s)[0],
j=d.createElement(s),dl=l!='dataLayer'?'&l='+l:'';j.async=true;j.src=
'https://www.googletagmanager.com/gtm.js?id='+i+dl;f.parentNode.insertBefore(j,f);
})(window,document,'script','dataLayer','${id}');</script>
`

/**
 * The id stands without quotes in the init call, so it has to be a number: '5' gives ym(5, "init",
 * ...). Until the script loads, ym is a stub that queues its calls. The loop stops the loader if
 * the page already has the same script. The noscript picture counts visits without JavaScript.
 */
const yandexMetrica = (id: string) => `<!-- Yandex.Metrika -->
<script type="text/javascript">
  (function(m,e,t,r,i,k,a){m[i]=m[i]||function(){(m[i].a=m[i].a||[]).push(arguments)};
  m[i].l=1*new Date();
  for (var j = 0; j < document.scripts.length; j++) {if (document.scripts[j].src === r) { return; }}
  k=e.createElement(t),a=e.getElementsByTagName(t)[0],k.async=1,k.src=r,a.parentNode.insertBefore(k,a)})
  (window, document, "script", "https://mc.yandex.ru/metrika/tag.js", "ym");

  ym(${id}, "init", {
    clickmap:true,
    trackLinks:true,
    accurateTrackBounce:true,
    webvisor:true
  });
</script>
<noscript><div><img src="https://mc.yandex.ru/watch/${id}" style="position:absolute; left:-9999px;" alt="" /></div></noscript>
`

/**
 * Does nothing to an fbq that is already there. Otherwise the stub queues calls until the loaded
 * script supplies callMethod, so init and PageView may follow at once. The id is repeated in the
 * noscript picture.
 */
const facebookPixel = (id: string) => `<!-- Facebook Pixel -->
<script>
!function(f,b,e,v,n,t,s)
{if(f.fbq)return;n=f.fbq=function(){n.callMethod?
n.callMethod.apply(n,arguments):n.queue.push(arguments)};
if(!f._fbq)f._fbq=n;n.push=n;n.loaded=!0;n.version='2.0';
n.queue=[];t=b.createElement(e);t.async=!0;
t.src=v;s=b.getElementsByTagName(e)[0];
s.parentNode.insertBefore(t,s)}(window, document,'script',
'https://connect.facebook.net/en_US/fbevents.js');
fbq('init', '${id}');
fbq('track', 'PageView');
</script>
<noscript><img height="1" width="1" style="display:none"
src="https://www.facebook.com/tr?id=${id}&ev=PageView&noscript=1"/></noscript>
`

/**
 * Takes the name first and the code later, so that the result fits the table below. It has no line
 * break of its own, unlike the scripts, so no free line follows each tag.
 */
const verification = (name: string) => (code: string) => `<meta name="${name}" content="${code}" />`

/** In the order in which they stand in a page's head. Each text ends its line, each script leaves one free. */
const CONFIRMATIONS: [TrackingKey, (value: string) => string][] = [
  ['google_search_console_verification', verification('google-site-verification')],
  ['yandex_webmaster_verification', verification('yandex-verification')],
]
/**
 * One's own scripts stand last, after the counters they may refer to. The body scripts and the two
 * switches have no entry, so they never reach the head.
 */
const SCRIPTS: [TrackingKey, (value: string) => string][] = [
  ['google_analytics_id', googleAnalytics],
  ['google_tag_manager_id', googleTagManager],
  ['yandex_metrica_id', yandexMetrica],
  ['facebook_pixel_id', facebookPixel],
  ['custom_head_scripts', (scripts) => `<!-- Custom Head Scripts -->\n${scripts}\n`],
]

/** What belongs into the head of the site's pages; empty while nothing is set. */
export function buildTrackingSnippet(values: TrackingValues): string {
  // Adds one line break to each part: it ends a meta tag's line, and makes a free line after a
  // script, whose text already ends its own. An empty value yields [], which flatMap drops without
  // a trace. The order comes from the table, not from the values.
  const write = (parts: typeof SCRIPTS) =>
    parts.flatMap(([key, compose]) => (values[key] ? [`${compose(values[key])}\n`] : []))
  const confirmations = write(CONFIRMATIONS)
  // The extra break sets the confirmations apart from what follows and is left out when there are
  // none, so that nothing set gives ''. A single confirmation ends in two breaks: its own and this
  // one.
  return [...confirmations, ...(confirmations.length ? ['\n'] : []), ...write(SCRIPTS)].join('')
}

/** What is set, one line each; also what was stored under names of its own. */
export function listTracking(
  values: TrackingValues,
  stored: readonly { key: string; value: string | null }[],
): string {
  // Known keys are taken from the values alone, so a stored row can't list the same setting twice
  // or bring back its older value.
  const others = stored.filter(({ key }) => !(key in values)).map(({ key, value }) => [key, value])
  return [...Object.entries(values), ...others]
    .filter(([, value]) => value && value !== 'false')
    .map(([key, value]) => `${key}: ${value}`)
    .join('\n')
}
