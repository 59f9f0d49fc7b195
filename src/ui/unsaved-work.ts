import { createContext, use, useEffect } from 'react'
import { confirm } from './confirm.tsx'

/** Whether something typed would be lost, for the dialog around a form and for the whole page. */
type UnsavedWork = Set<symbol>

const onPage: UnsavedWork = new Set()

/** A dialog collects here what its own forms hold. */
export const UnsavedWorkContext = createContext<UnsavedWork>(onPage)

export const hasUnsavedWork = () => onPage.size > 0

const askToLeave = () =>
  confirm({
    title: 'Уйти без сохранения?',
    text: 'То, что вы изменили, не сохранено.',
    action: 'Не сохранять',
    refusal: 'Вернуться',
    danger: true,
  })

/** True when nothing would be lost, or the person doesn't mind. */
export const mayLeave = async (work: UnsavedWork = onPage) => !work.size || askToLeave()

/** Asks before what was typed is lost, as long as `isUnsaved`. */
export function useUnsavedWork(isUnsaved: boolean) {
  const around = use(UnsavedWorkContext)
  useEffect(() => {
    if (!isUnsaved) return
    const work = Symbol('unsaved')
    around.add(work)
    onPage.add(work)
    const holdBack = (event: BeforeUnloadEvent) => event.preventDefault()
    window.addEventListener('beforeunload', holdBack)
    return () => {
      around.delete(work)
      onPage.delete(work)
      window.removeEventListener('beforeunload', holdBack)
    }
  }, [isUnsaved, around])
}
