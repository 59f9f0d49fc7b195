import { portalName } from '@/core/site/platform-name.ts'
import type { EditedPage } from '../pages/edited-page.ts'
import { BLOG_DESCRIPTION, BLOG_TITLE } from './head-texts.ts'

/** The head of the blog; its articles are a list of their own. */
export const BLOG_PAGE: EditedPage = {
  slug: 'blog',
  tabs: [
    {
      id: 'head',
      label: 'Главная секция',
      sections: [
        {
          title: 'Главная секция блога',
          fields: [
            { key: 'hero_subtitle', label: 'Подзаголовок (бейдж)', sample: `Блог ${portalName()}` },
            { key: 'hero_title', label: 'Главный заголовок', sample: BLOG_TITLE },
            {
              key: 'hero_description',
              label: 'Описание',
              rows: 2,
              sample: BLOG_DESCRIPTION,
              placeholder: 'Экспертные статьи, анализ раздач, стратегии и инсайты...',
            },
          ],
        },
      ],
    },
  ],
}
