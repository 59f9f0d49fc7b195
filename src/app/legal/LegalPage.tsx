/*
 * Frames a legal text: the caller gives the title, the description and the body, and this adds the
 * head data, the closing section on who answers for the site and a link home.
 */
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import classes from './LegalPage.module.css'
import { useOperator } from './operator.ts'

interface LegalPageProps {
  pageSlug: string
  title: string
  description: string
  children: ReactNode
}

/** A text to be read, closed by who answers for it. */
export function LegalPage({ pageSlug, title, description, children }: LegalPageProps) {
  // Both are undefined until the query has answered, so the general sentence shows first. With a
  // contact alone, the filter leaves no stray comma.
  const { name, contact } = useOperator()
  return (
    <PublicPage
      width="text"
      head={{ pageSlug, defaultTitle: `${title} | Tavrello`, defaultDescription: description }}
    >
      <article className={classes.text}>
        <h1>{title}</h1>
        {children}
        <h2>Кто отвечает</h2>
        <p>
          {name || contact
            ? [name, contact].filter(Boolean).join(', ')
            : 'Администратор этого сайта. Его контакты есть у клуба, который дал вам адрес.'}
        </p>
        <Link to="/">Вернуться на главную</Link>
      </article>
    </PublicPage>
  )
}
