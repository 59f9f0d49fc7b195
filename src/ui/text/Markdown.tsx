import { lazy, Suspense } from 'react'
import { WaitingRows } from '../feedback/States.tsx'
import classes from './Prose.module.css'
import { safeLink } from './safe-link.ts'

const Formatted = lazy(() => import('react-markdown'))

/** A text typed in Markdown; HTML in it stays text. */
export const Markdown = ({ children }: { children: string }) => (
  <Suspense fallback={<WaitingRows count={3} />}>
    {/* What a browser has translated can't be changed, so another text comes in its place. */}
    <div key={children} translate="yes" className={classes.prose}>
      <Formatted
        urlTransform={(address) => safeLink(address, location.href)}
        components={{
          // The page has a title of its own.
          h1: 'h2',
          a: ({ href, title, children }) => (
            <a href={href} title={title} target="_blank" rel="noopener noreferrer">
              {children}
            </a>
          ),
        }}
      >
        {children}
      </Formatted>
    </div>
  </Suspense>
)
