/*
 * Binds the generic PageForm to ABOUT_PAGE and gives it the Russian words for its heading and
 * messages. Loading, editing and saving happen in PageForm; the fields are described in
 * about-page.ts.
 */
import { ABOUT_PAGE } from './about-page.ts'
import { PageForm } from './PageForm.tsx'

export default function AboutPageEditor() {
  return (
    <PageForm
      page={ABOUT_PAGE}
      title="Страница «О нас»"
      caption="Управление контентом страницы О нас"
      shownAt="Где поле пусто, страница говорит своими словами или обходится без них. Слова для поисковиков меняются в разделе «SEO»."
      messages={{
        done: ['Успешно сохранено', 'Контент страницы О нас обновлен'],
        unread: 'Не удалось загрузить контент страницы О нас',
        failed: 'Не удалось сохранить изменения',
      }}
    />
  )
}
