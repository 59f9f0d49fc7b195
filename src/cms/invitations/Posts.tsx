/*
 * Shows the finished text of an invitation for two messengers, each with a button that copies it.
 * The texts are built anew from the invitation on every render, so nothing here has to be kept in
 * step. WhatsApp uses one string for both display and copying, while Telegram needs markup for the
 * preview and plain text beside it for the clipboard.
 */
import { Button } from '@mantine/core'
import { Copy } from 'lucide-react'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SafeHtml } from '@/ui/text/SafeHtml.tsx'
import { copyOrShow } from './copy-or-show.tsx'
import classes from './InvitationGenerator.module.css'
import type { InvitationFields } from './invitation.ts'
import { buildTelegramPost, buildTelegramText, buildWhatsAppPost } from './posts.ts'

/**
 * Without html only plain text is copied. If copying fails, copyOrShow displays post, never the
 * markup.
 */
const CopyPost = ({ post, html, messenger }: { post: string; html?: string; messenger: string }) => (
  <Button
    leftSection={<Copy size={18} />}
    onClick={() => copyOrShow(post, ['Скопировано!', 'Текст приглашения скопирован в буфер обмена'], html)}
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

/** Shown and copied as Telegram will show it. */
export function TelegramPost({ invitation }: { invitation: InvitationFields }) {
  const post = buildTelegramPost(invitation)
  // The captured slash lets one pattern serve both ends of a tag: <b> becomes <strong> and </b>
  // becomes </strong>. Line breaks stay as they are for the preview and turn into <br> only in the
  // copied version, because HTML would otherwise fold them into spaces.
  const html = post.replace(/<(\/?)b>/g, '<$1strong>').replace(/<(\/?)i>/g, '<$1em>')
  return (
    <Card
      level={2}
      title="Telegram приглашение"
      footer={
        <CopyPost
          post={buildTelegramText(invitation)}
          html={html.replaceAll('\n', '<br>')}
          messenger="Telegram"
        />
      }
    >
      <div className={classes.post}>
        <SafeHtml html={html} />
      </div>
    </Card>
  )
}
