import { ABOUT_PAGE } from './about-page.ts'
import { PageForm } from './PageForm.tsx'

export default function AboutPageEditor() {
  return (
    <PageForm
      page={ABOUT_PAGE}
      title="Страница «О нас»"
      caption="Управление контентом страницы О нас"
      shownAt="Страница сайта показывает собственные тексты. Из этих поисковики берут seo_title, seo_description и seo_keywords."
      messages={{
        done: ['Успешно сохранено', 'Контент страницы О нас обновлен'],
        unread: 'Не удалось загрузить контент страницы О нас',
        failed: 'Не удалось сохранить изменения',
      }}
    />
  )
}
