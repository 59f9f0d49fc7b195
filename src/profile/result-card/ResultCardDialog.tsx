/*
 * Draws a result as a PNG as soon as the dialog has a card, shows that picture and lets the player
 * share, save or copy it. The picture has three states: undefined while it is drawn, null when
 * that failed, and otherwise a file with its address. Sharing and saving wait for the file;
 * copying needs only the card's words and works in each state.
 */
import { ActionIcon, Button, Skeleton } from '@mantine/core'
import { Check, Copy, Download, Share2 } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { isSharedByApp, shareText } from '@/core/device/share-text.ts'
import { platformHere } from '@/core/site/own-address.ts'
import { copyText } from '@/ui/copying/clipboard.ts'
import { saveFile } from '@/ui/copying/save-file.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { FailedState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { describeCard, describeForSharing, getPictureName, type ResultCard } from './card.ts'
import { drawCard } from './draw-card.ts'
import classes from './ResultCardDialog.module.css'

interface ResultCardDialogProps {
  /**
   * Without a card the dialog has a title and no content.
   */
  card: ResultCard | undefined
  opened: boolean
  onClose: () => void
}

/** Shows a result as the picture that is sent: to another app, into a file or, in words, to the clipboard. */
export const ResultCardDialog = ({ card, opened, onClose }: ResultCardDialogProps) => (
  <Modal opened={opened} onClose={onClose} title="Поделиться результатом" size="27rem">
    {card && <CardToShare card={card} />}
  </Modal>
)

const TYPE = 'image/png'
/**
 * How long the check mark stands in for the copy icon.
 */
const COPIED_MS = 2000

/**
 * The file is what gets shared and saved. The address is an object URL for the preview and holds
 * only until the component unmounts.
 */
interface Picture {
  file: File
  address: string
}

/**
 * Made before anybody asks for it: a phone opens its share sheet only right after a tap. What is seen is the
 * picture itself, so it looks the same wherever it arrives. Null when there can be none.
 */
function usePicture(card: ResultCard): Picture | null | undefined {
  const [picture, setPicture] = useState<Picture | null>()
  // The effect runs once per mount and draws the card of the first render. Another card passed
  // later is not drawn until the content is mounted anew.
  const first = useRef(card)
  useEffect(() => {
    let address = ''
    // Set on unmounting: a drawing that finishes later must not create an object URL that nobody
    // would revoke.
    let isGone = false
    drawCard(first.current).then((content) => {
      if (isGone) return
      if (!content) return setPicture(null)
      address = URL.createObjectURL(content)
      setPicture({ file: new File([content], 'poker-result.png', { type: TYPE }), address })
    })
    // An object URL keeps its picture in memory until it is revoked.
    return () => {
      isGone = true
      URL.revokeObjectURL(address)
    }
  }, [])
  return picture
}

function CardToShare({ card }: { card: ResultCard }) {
  const picture = usePicture(card)
  const [isCopied, setIsCopied] = useState(false)

  // Also the last resort of sharing. The saved file bears the player's name, while the shared one
  // has a fixed name.
  const download = () => {
    if (!picture) return
    saveFile(getPictureName(card.playerName), picture.file, TYPE)
    toast.success('Карточка сохранена')
  }
  // Tries the system's share sheet, then the app's sharing of text, then the download. canShare is
  // asked with the file included, since a browser may share text but no files.
  const share = async () => {
    if (!picture) return
    const message = { ...describeForSharing(card), files: [picture.file] }
    // Whoever closes the sheet has changed his mind.
    if (navigator.canShare?.(message)) await navigator.share(message).catch(() => undefined)
    else if (isSharedByApp()) shareText(describeCard(card, platformHere.origin), { done: 'Скопировано' })
    else download()
  }
  const copy = async () => {
    // No check mark unless the text has really been copied.
    if (!(await copyText(describeCard(card, platformHere.origin)))) return
    setIsCopied(true)
    setTimeout(() => setIsCopied(false), COPIED_MS)
  }

  return (
    <div className={classes.dialog}>
      {picture ? (
        <img src={picture.address} alt={describeCard(card, platformHere.origin)} />
      ) : picture === null ? (
        <FailedState title="Не удалось сделать картинку" text="Результат можно скопировать текстом." />
      ) : (
        <Skeleton height="18rem" radius="lg" />
      )}
      <footer>
        <Button leftSection={<Share2 size={18} />} disabled={!picture} onClick={share}>
          Поделиться
        </Button>
        {!isSharedByApp() && (
          <ActionIcon variant="default" aria-label="Скачать картинку" disabled={!picture} onClick={download}>
            <Download size={20} />
          </ActionIcon>
        )}
        <ActionIcon variant="default" aria-label="Скопировать текст" onClick={copy}>
          {isCopied ? <Check size={20} /> : <Copy size={20} />}
        </ActionIcon>
      </footer>
    </div>
  )
}
