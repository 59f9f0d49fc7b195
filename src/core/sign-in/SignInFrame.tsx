import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { BrandMark } from '@/ui/BrandMark.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import classes from './SignInFrame.module.css'

interface SignInFrameProps {
  title: string
  text: ReactNode
  children?: ReactNode
}

/** One calm column under the brand. */
export const SignInFrame = ({ title, text, children }: SignInFrameProps) => (
  <main className={classes.page}>
    <Link to="/" className={classes.brand}>
      <BrandMark size={44} />
      <span>
        <strong>Tavrello</strong>
        <small>Покер клуб</small>
      </span>
    </Link>
    <SectionHeading level={1} title={title} caption={text} />
    {children}
  </main>
)
