/*
 * Describes the home page to the text editor as tabs of sections of fields, each field with the
 * key its text is stored under. `picture` and `feature` build the parts that repeat, and
 * `HOME_PAGE` joins them with fields written out by hand. From there `textsOf` fills the inputs
 * with samples where nothing was written, and `textsToSave` stores the samples of keys that nobody
 * has written or hidden. A sample is therefore content that can be stored, while a placeholder is
 * a mere hint in the input.
 */
import { platformName } from '@/core/site/platform-name.ts'
import { type FrontPageText, shownText } from '@/marketing/landing/front-page-texts.ts'
import type { EditedPage, PageField, PageSection } from './edited-page.ts'

/**
 * Builds one picture field. The key has to belong to `FrontPageText`, so a misspelt one doesn't
 * compile. The default label serves the feature pictures; hero and about pass their own. The
 * sample is given even though it is blank, so the key counts among those that `textsToSave` can
 * store.
 */
const picture = (key: FrontPageText, label = 'Изображение URL'): PageField<FrontPageText> => ({
  key,
  label,
  kind: 'picture',
  folder: 'home',
  sample: '',
  placeholder: 'Загрузите изображение',
})

/**
 * The number becomes part of the keys: 2 gives `feature_2_title`, `feature_2_description` and
 * `feature_2_image`. As it is typed 1 | 2 | 3, a fourth feature needs a wider union here and keys
 * that `FrontPageText` knows.
 */
const feature = (number: 1 | 2 | 3, title: string, description: string): PageSection<FrontPageText> => ({
  title: `Преимущество ${number}`,
  fields: [
    { key: `feature_${number}_title`, label: 'Заголовок', sample: title },
    {
      key: `feature_${number}_description`,
      label: 'Описание',
      rows: 2,
      sample: description,
      placeholder: 'Описание преимущества...',
    },
    picture(`feature_${number}_image`),
  ],
})

/**
 * The tabs hold 28 fields: 6 for hero, 3 for about, 11 for features, 2 for gallery and 6 for
 * contacts. `others` adds two keys that have samples but no input in these tabs. Together they
 * make the 30 samples that the test expects for an untouched page, so adding or removing a field
 * changes that count. An inner array, as in the contact details, groups two fields, and `fieldsOf`
 * still finds them. `platformName()` runs while the module loads, so the samples keep the name it
 * gave then.
 */
export const HOME_PAGE: EditedPage<FrontPageText> = {
  slug: 'home',
  shownText,
  tabs: [
    {
      id: 'hero',
      label: 'Герой',
      sections: [
        {
          title: 'Главная секция (Hero)',
          fields: [
            { key: 'hero_badge', label: 'Значок/Бейдж', sample: platformName() },
            { key: 'hero_title', label: 'Главный заголовок', sample: platformName() },
            { key: 'hero_subtitle', label: 'Подзаголовок', sample: 'Премиальный покерный клуб' },
            {
              key: 'hero_description',
              label: 'Описание',
              rows: 3,
              sample:
                'Элитные турниры и профессиональный покер в Санкт-Петербурге с рейтинговой системой ELO',
              placeholder: 'Элитные турниры и профессиональный покер...',
            },
            { key: 'hero_cta_text', label: 'Текст кнопки', sample: 'Записаться на турнир' },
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
            { key: 'about_title', label: 'Заголовок', sample: `О ${platformName()}` },
            {
              key: 'about_description',
              label: 'Описание',
              rows: 4,
              sample:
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
            { key: 'features_title', label: 'Заголовок секции', sample: `Преимущества ${platformName()}` },
            {
              key: 'features_subtitle',
              label: 'Подзаголовок',
              sample: 'Почему игроки выбирают наши турниры',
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
            { key: 'gallery_title', label: 'Заголовок', sample: 'Галерея турниров' },
            { key: 'gallery_subtitle', label: 'Подзаголовок', sample: 'Моменты наших незабываемых игр' },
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
              sample: `Присоединяйтесь к турнирам ${platformName()}`,
            },
            {
              key: 'contact_subtitle',
              label: 'Подзаголовок',
              sample: 'Свяжитесь с нами для участия в турнирах',
            },
          ],
        },
        {
          title: 'Контактная информация',
          fields: [
            [
              { key: 'contact_telegram', label: 'Telegram', sample: '', placeholder: '@pokerclub' },
              { key: 'contact_phone', label: 'Телефон', sample: '', placeholder: '+7 (999) 123-45-67' },
            ],
            [
              { key: 'contact_email', label: 'Email', sample: '', placeholder: 'club@example.com' },
              { key: 'contact_address', label: 'Адрес', sample: 'Санкт-Петербург, Россия' },
            ],
          ],
        },
      ],
    },
  ],
  others: [
    { key: 'social_title', sample: 'Что говорят о нас игроки' },
    { key: 'social_subtitle', sample: `Отзывы участников турниров ${platformName()}` },
  ],
}
