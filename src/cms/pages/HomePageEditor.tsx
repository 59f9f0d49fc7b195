/*
 * Binds the generic PageForm to HOME_PAGE and adds one tab of its own. That tab gets the items
 * PageForm has already loaded, so it needs no query here, and it stands after the tabs of text
 * fields.
 */
import { PageItems } from '../content/PageItems.tsx'
import { HOME_PAGE } from './home-page.ts'
import { PageForm } from './PageForm.tsx'

export default function HomePageEditor() {
  return (
    <PageForm
      page={HOME_PAGE}
      title="Главная страница"
      caption="Управление контентом и изображениями главной страницы"
      shownAt="На главной странице стоит то, что вы напишете здесь сами. Тексты с пометкой «Образец» на неё не попадают, пока вы их не измените или не поставите сами."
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
