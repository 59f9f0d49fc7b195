/*
 * Rebuilds an invitation from the query string alone and offers it as a card to pass on. The
 * address is the only state: readInvitation turns it into fields for the card and the footer,
 * describeCardPage reads the same address for the document head, and sharing or copying hands out
 * location.href unchanged. Downloading works from the rendered card instead, found in the DOM by
 * its id and drawn as a PNG.
 */
import { Button } from '@mantine/core'
import { useEffect } from 'react'
import { Link, useLocation } from 'react-router'
import { isUuid } from '@/core/is-uuid.ts'
import { createLogger } from '@/core/logger.ts'
import { writeHead } from '@/core/seo/document-head.ts'
import { useSite } from '@/core/site/site.ts'
import { TOURNAMENT_PARAMETER } from '@/tournament/schedule/details/tournament-address.ts'
import { copyText } from '@/ui/copying/clipboard.ts'
import { saveFile } from '@/ui/copying/save-file.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { describeCardPage, readInvitation } from './card-address.ts'
import { drawElement } from './draw-element.ts'
import { InvitationCard } from './InvitationCard.tsx'
import classes from './InvitationCardPage.module.css'
import { hostOf, hostTag } from './invitation.ts'

const log = createLogger('Invitation')

/**
 * Given to InvitationCard and looked up again by download, so both must use this one constant.
 */
const CARD = 'invitation-card'
/** Twice as sharp as it is shown. */
const SCALE = 2

/**
 * The success toast waits for copyText to report that the copy went through. It is also the
 * fallback of share.
 */
const copyLink = async () => {
  if (await copyText(location.href, null))
    toast.success('Ссылка скопирована!', 'Ссылка на приглашение скопирована в буфер обмена')
}

/** An invitation that stands in its own address, to be passed on as a link or as a picture. */
export default function InvitationCardPage() {
  const { mode } = useSite()
  const { search } = useLocation()
  // Fields that the query leaves out or leaves empty get defaults, so even a bare address gives a
  // complete invitation to render.
  const invitation = readInvitation(search)
  const { title, date, time, club, tournament } = invitation
  // Anybody can write such an address: it leads to a club, and nowhere else.
  const canEnter = isUuid(club) && isUuid(tournament)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the address is read from the window
  useEffect(() => writeHead(describeCardPage({ mode, address: location.href })), [mode, search])

  // A browser without navigator.share copies the link at once, and a rejected share ends in
  // copyLink too.
  const share = () =>
    navigator.share
      ? navigator.share({ title, text: `${title} - ${date} в ${time}`, url: location.href }).catch(copyLink)
      : copyLink()
  // A missing card, a failed drawing and a failed save all end in the one catch, so the success
  // toast is reached only after saveFile has returned.
  const download = async () => {
    try {
      const card = document.getElementById(CARD)
      if (!card) throw new Error('no card')
      const type = 'image/png'
      // Dots in the date become hyphens, so that 30.07.2025 gives poker-invitation-30-07-2025.png.
      saveFile(`poker-invitation-${date.replaceAll('.', '-')}.png`, await drawElement(card, SCALE), type)
      toast.success('Карточка скачана', 'Изображение сохранено на устройство')
    } catch (error) {
      log.error('Error drawing invitation:', error)
      toast.error('Ошибка', 'Не удалось создать изображение. Попробуйте сделать скриншот.')
    }
  }

  return (
    <main className={classes.page}>
      {canEnter && (
        <Button component={Link} to={`/club/${club}?${TOURNAMENT_PARAMETER}=${tournament}`}>
          Записаться
        </Button>
      )}
      <div className={classes.actions}>
        <Button variant={canEnter ? 'default' : 'filled'} onClick={share}>
          Поделиться
        </Button>
        <Button variant="default" onClick={copyLink}>
          Копировать ссылку
        </Button>
        <Button variant="default" onClick={download}>
          Скачать
        </Button>
      </div>
      <InvitationCard invitation={invitation} shape="page" id={CARD} />
      <footer>
        {hostOf(invitation)}
        <br />
        {hostTag(invitation)} #покер #турнир #poker
      </footer>
    </main>
  )
}
