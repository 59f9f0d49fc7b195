import { ImageOff } from 'lucide-react'
import { Fragment, type ReactNode, useState } from 'react'
import { safeLink } from '@/ui/text/safe-link.ts'
import classes from './previews.module.css'

interface Texts {
  title: string
  address: ReactNode
  description: string
}

interface PreviewProps extends Texts {
  /** From top to bottom. */
  order?: readonly (keyof Texts)[]
  /** The description is there to be judged, and isn't cut. */
  isWhole?: boolean
}

function Lines({ order = ['address', 'title', 'description'], isWhole, ...texts }: PreviewProps) {
  const lines = {
    title: <b>{texts.title}</b>,
    address: <small>{texts.address}</small>,
    description: <p data-whole={isWhole || undefined}>{texts.description}</p>,
  }
  return order.map((name) => <Fragment key={name}>{lines[name]}</Fragment>)
}

/** A page among the results of a search. */
export const SearchPreview = (props: PreviewProps) => (
  <div className={`${classes.result} ${classes.found}`}>
    <Lines {...props} />
  </div>
)

interface LinkPreviewProps extends PreviewProps {
  picture: string
  /** Width by height. */
  ratio?: number
  /** In place of a picture that isn't there, or can't be shown; null leaves no room for one. */
  missing?: ReactNode
}

/** A link as messengers show it. */
export function LinkPreview({
  picture,
  ratio = 1200 / 630,
  missing = <ImageOff size={32} aria-hidden />,
  ...texts
}: LinkPreviewProps) {
  return (
    <div className={classes.link}>
      {missing && (
        <div className={classes.picture} style={{ aspectRatio: ratio }}>
          <Picture key={picture} address={picture} missing={missing} />
        </div>
      )}
      <div className={classes.result}>
        <Lines {...texts} />
      </div>
    </div>
  )
}

function Picture({ address, missing }: { address: string; missing: ReactNode }) {
  const [isBroken, setIsBroken] = useState(false)
  const source = !isBroken && safeLink(address, location.href)
  return source ? <img src={source} alt="" onError={() => setIsBroken(true)} /> : missing
}
