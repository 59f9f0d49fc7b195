/*
 * Judges a page, its preview and its tracking settings by fixed rules, and fills in schema markup,
 * without asking an outside service. The exported functions answer in the same reply shape and
 * share no state, so they can be called in any order. A page runs through a list of pass-or-fail
 * checks that give both the score and the advice, and better wording is picked from texts that
 * exist already. Preview and tracking pass their remarks through one helper that drops whatever is
 * in order. Preview, tracking and markup arrive as text that is parsed first, and input that can't
 * be read counts as empty.
 */
import {
  type SeoAnalyzerReply,
  type SeoAnalyzerRequest,
  splitKeywords,
} from '../../../src/cms/seo/analysis.ts'
import { type Markup, mergeSchemaParameters, SCHEMA_TYPES } from '../../../src/cms/seo/schema-types.ts'
import type { PageHead, StoredHead } from '../../../src/core/seo/page-head.ts'
import type { SitePage } from '../../../src/core/seo/pages.ts'

/**
 * Stands in each reply: as `analysis.method` for a page, at the start of `analysis` everywhere
 * else.
 */
export const NO_SERVICE = 'Проверено по правилам: внешний AI-сервис не подключён.'

/** How many letters a search shows, and how few leave its room empty. */
const TITLE = { least: 30, most: 60 }
const DESCRIPTION = { least: 70, most: 160 }
type Room = typeof TITLE
/** A page that says less has little to be found by. */
const LEAST_CONTENT = 300

/**
 * Runs of letters and digits in lower case: "Buy-in 2024" gives "buy", "in" and "2024". `match`
 * returns null where there are none, hence the empty list.
 */
const wordsOf = (text: string) => text.toLowerCase().match(/[\p{L}\d]+/gu) ?? []

/** Whether a text answers a query. Russian words change their endings. */
const answers = (text: string, query: string) =>
  wordsOf(query).every((word) => {
    // Drops up to two letters of the ending but keeps at least four: "турниры" becomes "турни" and
    // so finds "турнира", "покер" becomes "поке". Shorter words stay whole.
    const beginning = word.slice(0, Math.max(4, word.length - 2))
    return wordsOf(text).some((other) => other.startsWith(beginning))
  })

interface JudgedPage {
  /** What the page says by now, whoever worded it. */
  head: PageHead
  /** What administrators have stored for it. */
  stored: StoredHead | null
  /** What it said before anybody worded it. */
  page?: SitePage
}

/**
 * Each row of `checks` weighs the same in the score, so adding or removing a row shifts the score
 * of every page.
 */
export function judgePage(
  { content, keywords }: Pick<SeoAnalyzerRequest, 'content' | 'keywords'>,
  { head, stored, page }: JudgedPage,
): SeoAnalyzerReply {
  const { title, description } = head
  const queries = splitKeywords(keywords)
  // One answered query is enough for a title or a description, and without queries any text will
  // do. The page's text is held to more: `missing` collects each query that it leaves unanswered.
  const isAnswered = (text: string) => !queries.length || queries.some((query) => answers(text, query))
  const missing = queries.filter((query) => !answers(content, query))
  // True in the first place means that all is well. The wording is built for passing rows too and
  // simply goes unused. Empty content fails the length row alone, because the row for missing
  // queries lets it pass; otherwise one cause would be reported twice.
  const checks: [isFine: boolean, issue: string, suggestion: string][] = [
    [Boolean(stored), 'У страницы нет своих SEO данных', 'Создайте их: пока за неё говорят тексты сайта'],
    ...judgeLength('Title', title, TITLE),
    ...judgeLength('Description', description, DESCRIPTION),
    [isAnswered(title), 'В Title нет ни одного ключевого запроса', 'Начните Title с главного запроса'],
    [isAnswered(description), 'В Description нет ключевых запросов', 'Назовите в Description главный запрос'],
    [Boolean(stored?.og_image), 'Нет своей картинки для соцсетей', 'Добавьте картинку 1200×630'],
    [!head.robots.includes('noindex'), 'Страница закрыта от поиска', 'Разрешите индексацию в SEO данных'],
    [
      content.length >= LEAST_CONTENT,
      content ? `Текст страницы короче ${LEAST_CONTENT} символов` : 'Не указан текст страницы',
      'Поиску нужен текст, который отвечает на запросы',
    ],
    [
      !content || !missing.length,
      `В тексте нет запросов: ${missing.join(', ')}`,
      'Ответьте на эти запросы в тексте страницы',
    ],
  ]
  // The order of the candidates matters: on equal ratings the current title wins over the shared
  // one, and that over the original.
  const bestTitle = choose([title, head.shared.title, page?.title], TITLE, isAnswered)
  const failed = checks.filter(([isFine]) => !isFine)
  // With 11 checks and 2 failures the score is 900 / 11, rounded to 82. The `h1` is the title up
  // to its first dash with spaces around it, so a hyphen within a word doesn't cut it. The Set
  // removes keywords that are both asked for and stored.
  return {
    score: Math.round((100 * (checks.length - failed.length)) / checks.length),
    analysis: {
      method: NO_SERVICE,
      issues: failed.map(([, issue]) => issue),
      suggestions: failed.map(([, , suggestion]) => suggestion),
    },
    recommendations: {
      title: bestTitle,
      description: choose([description, head.shared.description, page?.description], DESCRIPTION, isAnswered),
      h1: bestTitle.split(/\s[—–|-]\s/)[0],
      keywords: [...new Set([...queries, ...splitKeywords(head.keywords)])].join(', '),
    },
  }
}

/**
 * Both bounds are inclusive: a title of 30 or of 60 characters passes both rows, one of 25 fails
 * just the first. A text can't fail both.
 */
const judgeLength = (name: string, { length }: string, { least, most }: Room) =>
  [
    [
      length >= least,
      `${name} короче ${least} символов (сейчас ${length})`,
      `Дополните ${name} до ${least}–${most} символов`,
    ],
    [
      length <= most,
      `${name} длиннее ${most} символов (сейчас ${length})`,
      `Сократите ${name} до ${most} символов`,
    ],
  ] as [boolean, string, string][]

/** Of the words that are there already, those that fit best. */
function choose(texts: (string | undefined)[], { least, most }: Room, isAnswered: (text: string) => boolean) {
  // From 0 to 3 points, one each for being long enough, short enough and answering a query. An
  // answering title of 72 characters gets 2, and so does an answering one of 20.
  const rate = (text: string) =>
    Number(text.length >= least) + Number(text.length <= most) + Number(isAnswered(text))
  // `filter` makes a new array, so sorting leaves the caller's list alone. The sort is stable,
  // which keeps the order of preference among equals. Without any candidate the result is an empty
  // string.
  const [best = ''] = texts.filter((text) => text !== undefined).sort((one, other) => rate(other) - rate(one))
  // The winner may still be too long, as length decides only part of the rating.
  return shorten(best, most)
}

/** With the little words before it, which say nothing without it. */
const LAST_WORD = /(?:[\s,.;:—–-]+(?:\p{L}{1,2}|для|без|или|как|что))*[\s,.;:—–-]*\s\S*$/u

/** Whole words, as many as fit. */
const shorten = (text: string, most: number) =>
  text.length <= most ? text : text.slice(0, most + 1).replace(LAST_WORD, '')

/** Advice by what it concerns; what is in order isn't mentioned. */
const advise = (advice: [about: string, text: string | false][]): SeoAnalyzerReply => {
  // A check says "in order" with false or an empty string; both are dropped here.
  const given = advice.filter(([, text]) => text)
  return {
    analysis: `${NO_SERVICE} ${given.length ? `Замечаний: ${given.length}.` : 'Замечаний нет.'}`,
    recommendations: Object.fromEntries(given),
  }
}

/**
 * Never throws: broken JSON, null and plain values all become an empty object, so callers can read
 * fields without checking.
 */
function readObject(text: string): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(text)
    // `typeof null` is 'object' too, hence the test for a truthy value first.
    return value && typeof value === 'object' ? (value as Record<string, unknown>) : {}
  } catch {
    return {}
  }
}

/** `content` is the preview's six fields as JSON. */
export function judgePreview(content: string): SeoAnalyzerReply {
  const fields = readObject(content)
  // A field that is missing or isn't a string counts as not set.
  const field = (name: string) => (typeof fields[name] === 'string' ? fields[name] : '')
  // Gives false for a text that fits, which `advise` leaves out. Exactly `most` characters still
  // fit.
  const tooLong = (text: string, most: number) =>
    text.length > most && `Видно будет не всё: ${text.length} вместо ${most} символов.`
  const address = field('canonicalUrl')
  return advise([
    [
      'Meta Title',
      field('metaTitle')
        ? tooLong(field('metaTitle'), TITLE.most)
        : 'Не задан: поиск покажет общий заголовок.',
    ],
    [
      'Meta Description',
      field('metaDescription')
        ? tooLong(field('metaDescription'), DESCRIPTION.most)
        : 'Не задано: поиск сам выберет слова со страницы.',
    ],
    ['OG Title', tooLong(field('ogTitle'), 65)],
    ['OG Description', tooLong(field('ogDescription'), 200)],
    ['OG Image', !field('ogImage') && 'Не задана: ссылка покажет общий баннер сайта. Размер: 1200×630.'],
    ['Canonical URL', Boolean(address) && !/^https?:\/\//.test(address) && 'Нужен полный адрес: https://…'],
  ])
}

/**
 * The patterns are anchored at both ends, so a whole pasted tag fails where only the code from it
 * is wanted.
 */
const IDS: [key: string, name: string, form: RegExp, wanted: string][] = [
  ['google_analytics_id', 'Google Analytics 4', /^G-[A-Z\d]+$/, 'нужно вида G-XXXXXXXXXX'],
  ['google_tag_manager_id', 'Google Tag Manager', /^GTM-[A-Z\d]+$/, 'нужно вида GTM-XXXXXXX'],
  ['yandex_metrica_id', 'Яндекс.Метрика', /^\d+$/, 'нужны только цифры'],
  ['facebook_pixel_id', 'Facebook Pixel', /^\d+$/, 'нужны только цифры'],
  [
    'google_search_console_verification',
    'Google Search Console',
    /^[\w-]+$/,
    'нужен только код, без meta тега',
  ],
  ['yandex_webmaster_verification', 'Яндекс.Вебмастер', /^[\w-]+$/, 'нужен только код, без meta тега'],
]

/** `content` has a line for each setting that is set: its key and value. */
export function judgeTracking(content: string): SeoAnalyzerReply {
  // Finds the key at the start of a line or after a space and takes the rest of that line:
  // "yandex_metrica_id: 123" gives "123". The `m` flag lets `$` stop at the line's end. Keys go
  // into the pattern unescaped, so they must not contain special characters.
  const settingOf = (key: string) =>
    new RegExp(`(?:^|\\s)${key}: (.*)$`, 'm').exec(content)?.[1]?.trim() ?? ''
  const hasNone = (...keys: string[]) => !keys.some(settingOf)
  return advise([
    ...IDS.map(([key, name, form, wanted]): [string, string | false] => {
      // A setting that isn't set gets no remark of its own; the two rows below report when a whole
      // group is empty.
      const value = settingOf(key)
      return [name, Boolean(value) && !form.test(value) && `«${value}» введено с ошибкой: ${wanted}.`]
    }),
    [
      'Посещаемость',
      hasNone('google_analytics_id', 'google_tag_manager_id', 'yandex_metrica_id') &&
        'Ни один счётчик не задан: посещения не считаются.',
    ],
    [
      'Верификация',
      hasNone('google_search_console_verification', 'yandex_webmaster_verification') &&
        'Подтвердите сайт в Search Console и Вебмастере: они покажут, что в нём мешает поиску.',
    ],
  ])
}

/** `content` names the parameters as JSON, within a sentence. The template takes them; what stays empty goes. */
export function writeMarkup(pageSlug: string, content: string): SeoAnalyzerReply {
  // The slug has to be "schema_" and a known id. For any other the reply carries no
  // recommendations.
  const type = SCHEMA_TYPES.find(({ id }) => pageSlug === `schema_${id}`)
  if (!type) return { analysis: NO_SERVICE }
  // The `s` flag lets the JSON span several lines, and the greedy match runs to the last "}" that
  // a full stop and a space follow. Without a match the template is merged with no parameters.
  const parameters = readObject(/data: (\{.*\})\. /s.exec(content)?.[1] ?? '')
  return {
    analysis: NO_SERVICE,
    recommendations: { schema: withoutEmpty(mergeSchemaParameters(type.template, parameters)) as Markup },
  }
}

function withoutEmpty(value: unknown): unknown {
  // Besides empty strings and null, 0 and false are dropped too.
  if (typeof value !== 'object' || value === null) return value || undefined
  if (Array.isArray(value)) {
    const kept = value.map(withoutEmpty).filter(Boolean)
    return kept.length ? kept : undefined
  }
  const kept = Object.entries(value)
    .map(([name, member]) => [name, withoutEmpty(member)])
    .filter(([, member]) => member)
  // A kind alone says nothing.
  return kept.some(([name]) => name !== '@type') ? Object.fromEntries(kept) : undefined
}
