/*
 * Previews the invitation as a card in two shapes and opens it as a page of its own. The
 * description is shortened first, and the same shortened invitation feeds both the previews and
 * the address, so the opened card says what the preview showed.
 */
import { ActionIcon, Button } from '@mantine/core'
import { Copy, ExternalLink } from 'lucide-react'
import { copyText } from '@/ui/copying/clipboard.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { fitCard, getCardAddress } from './card-address.ts'
import { copyOrShow } from './copy-or-show.tsx'
import { InvitationCard } from './InvitationCard.tsx'
import type { InvitationFields } from './invitation.ts'
import { buildEnglishSummary } from './posts.ts'

/**
 * The address is made absolute because it may also be copied and used outside the site.
 * window.open returns null when the tab is blocked, which leads to the warning with its copy
 * action; adding noopener would make it return null even on success.
 */
function openInvitationCard(invitation: InvitationFields) {
  const address = new URL(getCardAddress(invitation), location.origin).href
  if (window.open(address, '_blank'))
    toast.success(
      'Карточка создана!',
      'Приглашение открыто в новой вкладке. Вы можете поделиться ссылкой или скачать изображение.',
    )
  else
    toast.warning(
      'Браузер не открыл новую вкладку',
      'Разрешите сайту открывать вкладки или скопируйте ссылку.',
      {
        label: 'Скопировать',
        accept: () => copyText(address, 'Ссылка скопирована'),
      },
    )
}

/**
 * The const assertion keeps each shape a literal type instead of a plain string.
 */
const PREVIEWS = [
  { shape: 'square', title: 'Квадратное изображение (Instagram/Facebook)' },
  { shape: 'story', title: 'Формат Stories (Instagram/VK/Telegram)' },
] as const

export function VisualInvitations({ invitation }: { invitation: InvitationFields }) {
  // fitCard returns the very same object when nothing had to be cut, so comparing identity below
  // is enough to decide on the caption. A description of 401 characters comes back as a new object
  // with at most 400 of them and an ellipsis.
  const shown = fitCard(invitation)
  // Takes the full invitation, since this text goes to the clipboard and not into an address.
  const copyEnglishSummary = () =>
    copyOrShow(buildEnglishSummary(invitation), [
      'Данные скопированы!',
      'Информация о турнире скопирована в буфер обмена',
    ])
  return PREVIEWS.map(({ shape, title }) => (
    <Card
      key={shape}
      level={2}
      title={title}
      caption={shown !== invitation && 'На карточке помещается только начало описания'}
      footer={
        <>
          <Button leftSection={<ExternalLink size={18} />} onClick={() => openInvitationCard(shown)}>
            Открыть карточку
          </Button>
          <ActionIcon
            variant="default"
            aria-label="Скопировать текст на английском"
            onClick={copyEnglishSummary}
          >
            <Copy size={20} />
          </ActionIcon>
        </>
      }
    >
      <InvitationCard invitation={shown} shape={shape} />
    </Card>
  ))
}
