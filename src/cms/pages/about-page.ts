/*
 * Describes the fields of the "about" page as data for PageForm: four tabs, whose sections hold
 * single fields or rows of fields. Small functions build the numbered groups, so that
 * achievements, values and team members each follow one pattern of keys. The keys tie a field to
 * its stored text, so a renamed key no longer finds what was written under the old one. No field
 * has a sample; the placeholders are hints and aren't stored.
 */
import { platformName } from '@/core/site/platform-name.ts'
import type { EditedPage, PageField, PageSection } from './edited-page.ts'

/**
 * The numbers of both the achievements and the values, so a fifth entry here adds a row to each.
 * Numbers start at 1 because they go into keys and labels.
 */
const FOUR = [1, 2, 3, 4]

/**
 * Returns a list, which PageFields sets side by side. For 2 the keys are achievement_2_title,
 * achievement_2_desc and achievement_2_icon. FOUR.map must keep these lists nested: flattened, the
 * twelve fields would each stand on a line of their own.
 */
const achievement = (number: number): PageField[] => [
  { key: `achievement_${number}_title`, label: `Заголовок ${number}`, placeholder: '500+ турниров' },
  {
    key: `achievement_${number}_desc`,
    label: `Описание ${number}`,
    placeholder: 'Проведено за 3 года работы',
  },
  {
    key: `achievement_${number}_icon`,
    label: `Иконка ${number}`,
    kind: 'icon',
    placeholder: 'Выберите иконку достижения',
  },
]

/**
 * Also one row per number. Where it is used, the spread opens just the outer list, so the three
 * fields of a value stay together after the single fields above them.
 */
const value = (number: number): PageField[] => [
  { key: `value_${number}_title`, label: `Ценность ${number} - Название`, placeholder: 'Честность' },
  { key: `value_${number}_desc`, label: `Ценность ${number} - Описание`, rows: 2 },
  {
    key: `value_${number}_icon`,
    label: `Иконка ценности ${number}`,
    kind: 'icon',
    placeholder: 'Выберите иконку ценности',
  },
]

/**
 * Gives a whole section, so each member gets a card. The inner list puts name, role and experience
 * in one row, with photo and achievements below at full width. The number in the title matters:
 * PageFields uses titles as React keys, so they must differ within a tab. Each member's photo has
 * its own folder, for instance about/team/member-2.
 */
const member = (number: number): PageSection => ({
  title: `Член команды ${number}`,
  fields: [
    [
      { key: `team_${number}_name`, label: 'Имя', placeholder: 'Иван Петров' },
      {
        key: `team_${number}_role`,
        label: 'Должность',
        placeholder: 'Основатель и Турнирный Директор',
      },
      { key: `team_${number}_experience`, label: 'Опыт', placeholder: '15+ лет в покере' },
    ],
    {
      key: `team_${number}_image`,
      label: `Фото ${number}`,
      kind: 'picture',
      folder: `about/team/member-${number}`,
      placeholder: 'Загрузите фото члена команды',
    },
    {
      key: `team_${number}_achievements`,
      label: 'Достижения (через запятую)',
      rows: 2,
      placeholder: 'WSOP Circuit Ring, EPT Final Table, Международный судья',
    },
  ],
})

/**
 * Built once when the module loads, so platformName() is read at that moment. There is no
 * shownText, so PageForm can't tell under an unwritten field what the page shows instead.
 */
export const ABOUT_PAGE: EditedPage = {
  slug: 'about',
  tabs: [
    {
      id: 'hero',
      label: 'Главная секция',
      sections: [
        {
          title: 'Главная секция',
          fields: [
            { key: 'hero_badge', label: 'Бейдж', placeholder: 'О компании' },
            { key: 'hero_title', label: 'Заголовок', placeholder: platformName() },
            { key: 'hero_description', label: 'Описание', rows: 4, placeholder: 'Описание компании...' },
            {
              key: 'hero_image',
              label: 'Главное изображение',
              kind: 'picture',
              folder: 'about/hero',
              placeholder: 'Загрузите главное изображение страницы',
            },
          ],
        },
        { title: 'Достижения', fields: FOUR.map(achievement) },
      ],
    },
    {
      id: 'story',
      label: 'Наша история',
      sections: [
        {
          title: 'Наша история',
          fields: [
            { key: 'story_badge', label: 'Бейдж секции', placeholder: 'Наша история' },
            { key: 'story_title', label: 'Заголовок', placeholder: 'Как всё начиналось' },
            { key: 'story_paragraph1', label: 'Первый абзац', rows: 3 },
            { key: 'story_paragraph2', label: 'Второй абзац', rows: 3 },
            { key: 'story_paragraph3', label: 'Третий абзац', rows: 3 },
            {
              key: 'story_image',
              label: 'Изображение истории',
              kind: 'picture',
              folder: 'about/story',
              placeholder: 'Загрузите изображение для секции истории',
            },
          ],
        },
      ],
    },
    {
      id: 'values',
      label: 'Ценности',
      sections: [
        {
          title: 'Ценности',
          fields: [
            { key: 'values_badge', label: 'Бейдж секции', placeholder: 'Наши ценности' },
            { key: 'values_title', label: 'Заголовок', placeholder: 'Во что мы верим' },
            { key: 'values_description', label: 'Описание', rows: 2 },
            ...FOUR.map(value),
          ],
        },
      ],
    },
    {
      id: 'team',
      label: 'Команда',
      sections: [
        {
          title: 'Команда',
          fields: [
            { key: 'team_badge', label: 'Бейдж секции', placeholder: 'Команда' },
            { key: 'team_title', label: 'Заголовок', placeholder: 'Познакомьтесь с нашей командой' },
            { key: 'team_description', label: 'Описание', rows: 2 },
          ],
        },
        ...[1, 2, 3].map(member),
      ],
    },
  ],
}
