import { Button } from '@mantine/core'
import { Copy } from 'lucide-react'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SafeHtml } from '@/ui/text/SafeHtml.tsx'
import { copyOrShow } from './copy-or-show.tsx'
import classes from './InvitationGenerator.module.css'
import type { InvitationFields } from './invitation.ts'
import { buildTelegramPost, buildWhatsAppPost } from './posts.ts'

const CopyPost = ({ post, messenger }: { post: string; messenger: string }) => (
  <Button
    leftSection={<Copy size={18} />}
    onClick={() => copyOrShow(post, ['Скопировано!', 'Текст приглашения скопирован в буфер обмена'])}
  >
    Скопировать для {messenger}
  </Button>
)

export function WhatsAppPost({ invitation }: { invitation: InvitationFields }) {
  const post = buildWhatsAppPost(invitation)
  return (
    <Card level={2} title="WhatsApp приглашение" footer={<CopyPost post={post} messenger="WhatsApp" />}>
      <div className={classes.post}>{post}</div>
    </Card>
  )
}

/** Shown as Telegram will show it; copied with the marks that tell Telegram so. */
export function TelegramPost({ invitation }: { invitation: InvitationFields }) {
  const post = buildTelegramPost(invitation)
  const html = post.replace(/<(\/?)b>/g, '<$1strong>').replace(/<(\/?)i>/g, '<$1em>')
  return (
    <Card level={2} title="Telegram приглашение" footer={<CopyPost post={post} messenger="Telegram" />}>
      <div className={classes.post}>
        <SafeHtml html={html} />
      </div>
    </Card>
  )
}
