import { PageItems } from '../content/PageItems.tsx'
import { HOME_PAGE } from './home-page.ts'
import { PageForm } from './PageForm.tsx'

export default function HomePageEditor() {
  return (
    <PageForm
      page={HOME_PAGE}
      title="Главная страница"
      caption="Управление контентом и изображениями главной страницы"
      shownAt="Сейчас на главной странице сайта стоят другие тексты, постоянные. Отсюда берутся только слова для поисковиков: seo_title, seo_description и seo_keywords на вкладке «Контент»."
      messages={{
        done: ['Успешно', 'Контент главной страницы сохранен'],
        unread: 'Не удалось загрузить контент главной страницы',
        failed: 'Не удалось сохранить контент',
      }}
      more={(items) => [
        { id: 'items', label: 'Контент', content: <PageItems page={HOME_PAGE.slug} items={items} /> },
      ]}
    />
  )
}
