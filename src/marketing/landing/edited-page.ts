/*
 * Describes the editor's form for the home page together with its sample texts, and tells those
 * samples from what somebody has really written. The samples are composed once, when the module
 * loads, with the platform's name of that moment. leaveOutSamples reads the name again at each
 * call and puts UNNAMED.platform in its place on both sides before comparing. If that were "P" and
 * the name now "Ночь", a stored "О Ночь" and a sample "О P" would both become "О P", and the text
 * would be left out. Texts are compared under their own key, so a sample stored under another key
 * counts as written.
 */
import { type EditedPage, ownTexts, type PageField, type PageSection } from '@/core/site/edited-page.ts'
import { platformName, UNNAMED } from '@/core/site/platform-name.ts'

/**
 * Serves as a placeholder only, never as a field's value.
 */
const PICTURE_ADDRESS = 'https://example.com/image.jpg'

/**
 * The value is empty because a picture has no sample, so the address in the placeholder is a hint
 * about the form and not something to be stored.
 */
const picture = (key: string, label = 'Изображение URL'): PageField => ({
  key,
  label,
  value: '',
  placeholder: PICTURE_ADDRESS,
})

/**
 * The number becomes part of the keys: feature(2, …) gives feature_2_title, feature_2_description
 * and feature_2_image. WrittenSections reads the numbers 1 to 3 and FrontPageText lists the same
 * three, so a fourth call would need both extended, and the plain number type here won't point
 * that out. The keys feature_1 to feature_4 in HOME_BEGINNING have no ending and are different
 * texts.
 */
const feature = (number: number, title: string, description: string): PageSection => ({
  title: `Преимущество ${number}`,
  fields: [
    { key: `feature_${number}_title`, label: 'Заголовок', value: title },
    {
      key: `feature_${number}_description`,
      label: 'Описание',
      rows: 2,
      value: description,
      placeholder: 'Описание преимущества...',
    },
    picture(`feature_${number}_image`),
  ],
})

/**
 * Each value is more than a first filling of the form: leaveOutSamples compares stored texts with
 * it. Once a value is reworded, sites that have stored the old wording no longer match it, and the
 * page shows it as if an editor had written it. Apart from the platform's name the match is exact,
 * so one more letter or space makes a text count as written. A hero_title that is just the
 * platform's name is a sample too. An entry of fields may be a single field or an array of them,
 * as with the contacts, and others holds texts that have no field in the tabs.
 */
export const HOME_PAGE: EditedPage = {
  slug: 'home',
  tabs: [
    {
      id: 'hero',
      label: 'Герой',
      sections: [
        {
          title: 'Главная секция (Hero)',
          fields: [
            { key: 'hero_badge', label: 'Значок/Бейдж', value: platformName() },
            { key: 'hero_title', label: 'Главный заголовок', value: platformName() },
            { key: 'hero_subtitle', label: 'Подзаголовок', value: 'Премиальный покерный клуб' },
            {
              key: 'hero_description',
              label: 'Описание',
              rows: 3,
              value: 'Элитные турниры и профессиональный покер в Санкт-Петербурге с рейтинговой системой ELO',
              placeholder: 'Элитные турниры и профессиональный покер...',
            },
            { key: 'hero_cta_text', label: 'Текст кнопки', value: 'Записаться на турнир' },
            picture('hero_background_image', 'Фоновое изображение URL'),
          ],
        },
      ],
    },
    {
      id: 'about',
      label: 'О нас',
      sections: [
        {
          title: 'Секция «О нас»',
          fields: [
            { key: 'about_title', label: 'Заголовок', value: `О ${platformName()}` },
            {
              key: 'about_description',
              label: 'Описание',
              rows: 4,
              value:
                'Мы создаем незабываемые покерные турниры высочайшего уровня, объединяя профессионалов и любителей игры в атмосфере настоящего спорта и азарта.',
              placeholder: 'Описание организации...',
            },
            picture('about_image', 'Изображение секции URL'),
          ],
        },
      ],
    },
    {
      id: 'features',
      label: 'Особенности',
      sections: [
        {
          title: 'Секция преимуществ',
          fields: [
            { key: 'features_title', label: 'Заголовок секции', value: `Преимущества ${platformName()}` },
            {
              key: 'features_subtitle',
              label: 'Подзаголовок',
              value: 'Почему игроки выбирают наши турниры',
            },
          ],
        },
        feature(
          1,
          'Профессиональная организация',
          'Турниры проводятся по международным стандартам с опытными дилерами',
        ),
        feature(
          2,
          'ELO рейтинговая система',
          'Уникальная система рейтинга для отслеживания прогресса игроков',
        ),
        feature(3, 'Элитная атмосфера', 'Престижные локации и высокий уровень сервиса'),
      ],
    },
    {
      id: 'gallery',
      label: 'Галерея',
      sections: [
        {
          title: 'Секция галереи',
          fields: [
            { key: 'gallery_title', label: 'Заголовок', value: 'Галерея турниров' },
            { key: 'gallery_subtitle', label: 'Подзаголовок', value: 'Моменты наших незабываемых игр' },
          ],
        },
      ],
    },
    {
      id: 'contacts',
      label: 'Контакты',
      sections: [
        {
          title: 'Секция контактов',
          fields: [
            {
              key: 'contact_title',
              label: 'Заголовок',
              value: `Присоединяйтесь к турнирам ${platformName()}`,
            },
            {
              key: 'contact_subtitle',
              label: 'Подзаголовок',
              value: 'Свяжитесь с нами для участия в турнирах',
            },
          ],
        },
        {
          title: 'Контактная информация',
          fields: [
            [
              { key: 'contact_telegram', label: 'Telegram', value: '', placeholder: '@pokerclub' },
              { key: 'contact_phone', label: 'Телефон', value: '', placeholder: '+7 (999) 123-45-67' },
            ],
            [
              { key: 'contact_email', label: 'Email', value: '', placeholder: 'club@example.com' },
              { key: 'contact_address', label: 'Адрес', value: 'Санкт-Петербург, Россия' },
            ],
          ],
        },
      ],
    },
  ],
  others: {
    social_title: 'Что говорят о нас игроки',
    social_subtitle: `Отзывы участников турниров ${platformName()}`,
  },
}

/** What an empty site stores for it at first. */
export const HOME_BEGINNING: Readonly<Record<string, string>> = {
  hero_title: platformName(),
  hero_subtitle: platformName(),
  hero_subtitle_2: 'Poker Club',
  hero_badge: 'Премиальный покерный клуб',
  hero_description: 'Премиальный покерный клуб с рейтингом ELO. Здесь растут, играя с профессионалами.',
  feature_1: 'Честная игра',
  feature_2: 'Рост навыков',
  feature_3: 'Рейтинг ELO',
  feature_4: 'Сообщество',
  cta_primary: 'Начать играть',
  cta_secondary: 'Рейтинг игроков',
  main_feature_title: 'Рейтинговая система ELO',
  main_feature_description: 'Профессиональная система оценки навыков покерных игроков',
}

/** The platform may have been named after a text was stored. */
const unnamed = (text = '') => text.replaceAll(platformName(), UNNAMED.platform)

/** What somebody has written himself, of all that is stored: the samples that an editor begins with are not shown. */
export const leaveOutSamples = (stored: Readonly<Record<string, string>>) =>
  Object.fromEntries(
    Object.entries(stored).filter(
      ([key, text]) =>
        text.trim() &&
        [ownTexts(HOME_PAGE), HOME_BEGINNING].every((samples) => unnamed(samples[key]) !== unnamed(text)),
    ),
  )
