/*
 * Turns handwritten pages of the demo clubs into rows of club_content, and adds legal documents
 * and search settings for a few of them. One table holds contacts, photos, posts, lists and
 * settings alike, told apart by content_type and content_key, so toContent flattens the nested
 * pages into one list and puts the club's id on each row. Dates are kept as days before the moment
 * passed in, which keeps the posts equally old whenever the demo is filled. Nothing here touches
 * the database: the functions only return rows.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { minutesAfter } from './calendar.ts'
import { clubId } from './clubs.ts'
import type { ClubName } from './people.ts'

type Content = TablesInsert<'club_content'>
/** A headline and its text. */
type Item = [title: string, text: string]

/**
 * Becomes one row whose content_type is the kind. Age ends up in the key and the rest of the
 * details in meta_data.
 */
interface Post {
  kind: 'announcement' | 'news'
  title: string
  text: string
  /**
   * Goes into the row's key, so two posts of the same kind in one club need different values, or
   * their keys would be equal.
   */
  daysAgo: number
  /**
   * Left out means false, and the row says so explicitly.
   */
  pinned?: boolean
  /** Where there is more about it. */
  url?: string
}

/**
 * What one club shows, grouped as it is convenient to write. The optional parts give no rows when
 * they are missing, while an empty list has to be written out for the required ones.
 */
interface Pages {
  /**
   * The keys are stored as they stand. One that CONTACT_LABELS lacks still gets a row, with the
   * key itself as its title.
   */
  contacts: Record<string, string>
  /**
   * File names go without folder and extension: hall becomes /demo/hall.jpg. Several clubs may
   * show the same file, since the club's id is on the row. The order here is the order stored.
   */
  photos: [file: string, caption: string][]
  video?: string
  amenities: (keyof typeof AMENITIES)[]
  posts: Post[]
  /** Numbered lists of the page about the club. */
  lists: Partial<Record<'rules' | 'qa' | 'mission' | 'values' | 'features', Item[]>>
  /** Settings of the installed app and of the wide layout, by key. */
  pwa?: Record<string, string>
  /**
   * Stored under content_type desktop, as pwa is under its own name, so the two groups stay apart
   * even if a key occurs in both.
   */
  desktop?: Record<string, string>
}

/**
 * The keys are the values stored and the only ones Pages accepts; the Russian names become titles.
 * Removing a key that a club still uses is a type error.
 */
const AMENITIES = {
  hookah: 'Кальян',
  food: 'Еда',
  drinks: 'Напитки',
  wifi: 'Wi-Fi',
  parking: 'Парковка',
}

/**
 * Titles for the contact rows, looked up by key. The type allows any string, so a misspelt key is
 * not caught by the compiler and shows up as a title.
 */
const CONTACT_LABELS: Record<string, string> = {
  phone: 'Телефон (основной)',
  phone2: 'Телефон (дополнительный)',
  address: 'Адрес',
  working_hours: 'Часы работы',
  email: 'Email',
  telegram: 'Telegram (канал или бот)',
  vk: 'ВКонтакте',
  instagram: 'Instagram',
  whatsapp: 'WhatsApp',
  website: 'Сайт',
  description: 'Описание для страницы контактов',
}

/**
 * Partial, because not every club has pages: one without an entry gets no content rows at all.
 * Club names are still checked against ClubName.
 */
const PAGES: Partial<Record<ClubName, Pages>> = {
  Полночь: {
    contacts: {
      phone: '+7 900 000-70-01',
      phone2: '+7 900 000-70-11',
      address: 'Москва, Полночный переулок, 7, вход со двора',
      working_hours: 'Ср–Пт: 18:00–03:00\nВс: 16:00–02:00',
      email: 'hello@polnoch.example',
      telegram: '@polnoch_demo',
      vk: 'polnoch_demo',
      instagram: 'polnoch_demo',
      whatsapp: '+7 900 000-70-01',
      website: 'https://polnoch.example',
      description:
        'Шесть столов, бар и лаунж между уровнями. Звоните после обеда: администратор подскажет, сколько мест осталось на вечер.',
    },
    photos: [
      ['hall', 'Главный зал: шесть столов'],
      ['final-table', 'Финальный стол'],
      ['chips', 'Керамические фишки'],
      ['bar', 'Бар работает до последней раздачи'],
      ['trophy', 'Кубок сезона'],
      ['lounge', 'Лаунж между уровнями'],
      ['cards', 'Новые колоды каждый вечер'],
    ],
    video: 'https://polnoch.example/video',
    amenities: ['food', 'drinks', 'wifi', 'parking'],
    posts: [
      {
        kind: 'announcement',
        title: 'Финал сезона: восемнадцать мест',
        text: 'Играют лучшие по рейтингу клуба. Если мест нет, встаньте в очередь: освободившееся место предложим по порядку.',
        daysAgo: 2,
        pinned: true,
      },
      {
        kind: 'news',
        title: 'Новые столы в главном зале',
        text: 'Сукно стало плотнее, подлокотники мягче, а у каждого места теперь есть зарядка для телефона.',
        daysAgo: 9,
        url: 'https://polnoch.example/tables',
      },
      {
        kind: 'announcement',
        title: 'По пятницам играем двойной аддон',
        text: 'На 8 и 9 уровнях можно взять сразу два набора фишек. Заявку отправляйте с телефона, не вставая из-за стола.',
        daysAgo: 17,
      },
      {
        kind: 'news',
        title: 'Барон снова первый',
        text: 'Теперь за голову последнего победителя в следующем турнире дают сто очков рейтинга.',
        daysAgo: 30,
      },
    ],
    lists: {
      rules: [
        [
          'Приходите вовремя',
          'Регистрация закрывается вместе с ре-энтри. Опоздавшие садятся на свободные места.',
        ],
        [
          'Одна рука — один игрок',
          'Советы соседям во время раздачи запрещены, даже если карты уже сброшены.',
        ],
        ['Телефон на краю стола', 'Пока у вас карты, телефон лежит экраном вниз.'],
        ['Решает директор', 'Спорную раздачу разбирает директор турнира, и его слово последнее.'],
      ],
      qa: [
        ['Можно прийти одному?', 'Да, так приходит половина игроков. Место за столом определяет жребий.'],
        [
          'Я никогда не играл в турнире. С чего начать?',
          'С турбо-среды: она короткая и недорогая. Дилер подскажет порядок ходов.',
        ],
        ['Что я получу за победу?', 'Очки рейтинга RPS. Деньги в клубе не разыгрываются.'],
        [
          'Как отменить запись?',
          'В приложении, до начала турнира. Место сразу перейдёт следующему в очереди.',
        ],
      ],
      mission: [
        [
          'Зачем мы это делаем',
          'Собирать за одним столом людей, которым интересно думать и приятно спорить.',
        ],
      ],
      values: [
        ['Честная игра', ''],
        ['Уважение к сопернику', ''],
        ['Точное время', ''],
      ],
      features: [
        ['Живой рейтинг после каждого турнира', ''],
        ['Часы и блайнды на каждом экране', ''],
        ['Запись и аддон с телефона', ''],
      ],
    },
    pwa: {
      pwa_name: 'Покерный клуб «Полночь»',
      pwa_short_name: 'Полночь',
      pwa_description: 'Турниры, рейтинг и запись в клуб',
      pwa_show_banner: 'true',
    },
    desktop: {
      desktop_hero_title: 'Полночь',
      desktop_hero_subtitle: 'Вечер начинается с первой раздачи',
      desktop_hero_banner: '/demo/banner.jpg',
      desktop_hero_style: 'cinematic',
      desktop_social_telegram: '@polnoch_demo',
    },
  },
  'Северный берег': {
    contacts: {
      phone: '+7 900 000-70-02',
      address: 'Москва, Причальная линия, 3',
      working_hours: 'Вт, Чт: 18:30–01:00',
      telegram: '@bereg_demo',
      description: 'Найдёте по зелёному фонарю у воды.',
    },
    photos: [
      ['harbour', 'Клуб со стороны воды'],
      ['lounge', 'Здесь отдыхают между уровнями'],
      ['cards', 'Школа по вторникам'],
    ],
    amenities: ['drinks', 'wifi', 'hookah'],
    posts: [
      {
        kind: 'announcement',
        title: 'Школа для новичков по вторникам',
        text: 'За час до турнира разбираем правила и играем пробные раздачи без взноса.',
        daysAgo: 4,
        pinned: true,
      },
      {
        kind: 'news',
        title: 'Турнир у камина отменён',
        text: 'Камин не прошёл проверку. Взносы вернули, новую дату объявим здесь.',
        daysAgo: 7,
      },
    ],
    lists: {
      rules: [
        ['Играем спокойно', 'На решение есть время. Поторопить соперника можно только через дилера.'],
        ['Чай бесплатно', 'Самовар стоит у входа в зал.'],
      ],
    },
  },
  Бастион: {
    contacts: {
      phone: '+7 900 000-70-03',
      address: 'Санкт-Петербург, Кронверкская куртина, 5',
      working_hours: 'Сб: 17:00–02:00',
      telegram: '@bastion_demo',
    },
    photos: [
      ['vip', 'Каземат на один стол'],
      ['chips', 'Фишки тяжелее обычных'],
    ],
    amenities: ['food', 'drinks', 'parking'],
    posts: [
      {
        kind: 'announcement',
        title: 'По субботам играем с нокаутами',
        text: 'За каждого выбитого соперника дают очки рейтинга.',
        daysAgo: 3,
      },
    ],
    lists: { rules: [['Говорим вполголоса', 'Своды повторяют каждое слово.']] },
  },
  Девятка: {
    contacts: { phone: '+7 900 000-70-04', address: 'Санкт-Петербург, Девятая линия, 9' },
    photos: [['cards', 'Один стол на девять мест']],
    amenities: ['wifi'],
    posts: [],
    lists: {},
  },
}

/**
 * In minutes, because minutesAfter counts in them; the constant of the same name in calendar.ts is
 * in milliseconds.
 */
const DAY = 24 * 60

/**
 * Spreads one club's pages into flat rows. Every group sets its own content_type and key, and the
 * club's id is added once at the end. Rows of different groups do not carry the same columns:
 * contacts, amenities and settings have no sort_order, and only posts have meta_data.
 */
const toContent = (name: ClubName, pages: Pages, now: Date): Content[] => {
  // Milliseconds since 1970 for a moment so many days before now. All keys of one call count from
  // the same now, so they differ exactly when the days do.
  const stamp = (daysAgo: number) => minutesAfter(now, -daysAgo * DAY).getTime()
  // Settings have no label of their own, so the key serves as the title too. A club without this
  // group falls back to an empty object and adds nothing.
  const settings = (type: 'pwa' | 'desktop') =>
    Object.entries(pages[type] ?? {}).map(([key, value]) => ({
      content_type: type,
      content_key: key,
      title: key,
      content_value: value,
    }))
  // Photos and list items have no dates, so each gets a day of its own to make its key unique: the
  // first photo is stamped 40 days back, the second 39, and list items start from 60. Order runs
  // differently by group. Photos count up from 1 and list items from 0, while posts count down, so
  // that of four posts the first written gets 4 and the last 1. The video shares the gallery type
  // with the photos and is recognised by its fixed key, video_url.
  const items = [
    ...Object.entries(pages.contacts).map(([key, value]) => ({
      content_type: 'contact',
      content_key: key,
      title: CONTACT_LABELS[key] ?? key,
      content_value: value,
    })),
    ...pages.photos.map(([file, caption], index) => ({
      content_type: 'gallery',
      content_key: `photo_${stamp(40 - index)}`,
      title: caption,
      content_value: `/demo/${file}.jpg`,
      sort_order: index + 1,
    })),
    ...(pages.video
      ? [
          {
            content_type: 'gallery',
            content_key: 'video_url',
            title: 'Видео о клубе',
            content_value: pages.video,
          },
        ]
      : []),
    ...pages.amenities.map((key) => ({
      content_type: 'amenity',
      content_key: `amenity_${key}`,
      title: AMENITIES[key],
      content_value: key,
    })),
    ...pages.posts.map(({ kind, title, text, daysAgo, pinned = false, url }, index) => ({
      content_type: kind,
      content_key: `post_${stamp(daysAgo)}`,
      title,
      content_value: text,
      sort_order: pages.posts.length - index,
      meta_data: { pinned, ...(url && { url }) },
    })),
    ...Object.entries(pages.lists).flatMap(([type, list]) =>
      list.map(([title, text], index) => ({
        content_type: type,
        content_key: `${type}_${stamp(60 - index)}`,
        title,
        content_value: text,
        sort_order: index,
      })),
    ),
    ...settings('pwa'),
    ...settings('desktop'),
  ]
  // No item has a clan_id of its own, so the spread after it cannot replace the club's.
  return items.map((item) => ({ clan_id: clubId(name), ...item }))
}

/**
 * Object.entries widens the keys to string, hence the cast; it holds because PAGES can only be
 * written with club names as keys.
 */
export const clubContentRows = (now: Date): Content[] =>
  Object.entries(PAGES).flatMap(([name, pages]) => toContent(name as ClubName, pages, now))

/**
 * Markdown, stored as it stands in content_md. Two clubs share the text, so it must not name
 * either of them. The heading follows the opening backtick directly, which keeps a blank line from
 * coming first.
 */
const PRIVACY_POLICY = `# Политика конфиденциальности

## 1. Что мы храним

- имя, телефон и имя в Telegram, которые вы указали сами;
- записи на турниры и их результаты.

## 2. Зачем

Чтобы записать вас на турнир, посчитать рейтинг и предупредить об изменениях.

## 3. Ваши права

Попросите администратора показать, исправить или удалить ваши данные, и он сделает это в течение недели.
`

const OFFER_AGREEMENT = `# Договор публичной оферты

1. Клуб проводит спортивные турниры по покеру и ведёт рейтинг участников.
2. Взнос оплачивает место за столом, инвентарь и обслуживание. Денежных призов нет.
3. Участник соблюдает правила клуба и решения директора турнира.
4. До начала турнира участник может отказаться и получить взнос обратно.
`

/**
 * Two clubs with two documents each give four rows. One of them is the club whose settings require
 * legal consent, so it needs texts to consent to. The const assertion keeps the names literal, as
 * clubId accepts nothing wider.
 */
export const legalRows = (): TablesInsert<'clan_legal_documents'>[] =>
  (['Полночь', 'Сретенка, 14'] as const).flatMap((name) => [
    { clan_id: clubId(name), doc_type: 'privacy_policy', content_md: PRIVACY_POLICY },
    { clan_id: clubId(name), doc_type: 'offer_agreement', content_md: OFFER_AGREEMENT },
  ])

/**
 * Only one club has a row here. Its picture is the same file as the banner in its desktop
 * settings, so replacing that file changes both.
 */
export const clubSeoRows = (): TablesInsert<'clan_seo'>[] => [
  {
    clan_id: clubId('Полночь'),
    meta_title: 'Полночь — турнирный покер в центре Москвы',
    meta_description: 'Расписание турниров, живой рейтинг и запись онлайн. Три игровых дня в неделю.',
    meta_keywords: 'покерный клуб, турниры, рейтинг, Москва',
    og_image: '/demo/banner.jpg',
  },
]
