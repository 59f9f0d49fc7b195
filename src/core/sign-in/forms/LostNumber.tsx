/*
 * Tells people who have lost their phone number which other ways in they have, and lists the
 * platform's contacts after the text.
 */
import { Anchor, Text } from '@mantine/core'
import { usePlatformContacts } from '../../content/platform-contacts.ts'

/** Where somebody turns whose number is no longer his. */
export default function LostNumber() {
  // Each contact is drawn as a link, so one with a missing or empty `href` is left out.
  const contacts = usePlatformContacts().filter(({ href }) => href)
  return (
    <Text c="dimmed">
      Войдите по email или через Telegram и смените номер в профиле. Если другого входа нет, создайте аккаунт
      с новым номером и напишите администратору платформы: он вернёт вам ваши игры и рейтинг.
      {contacts.map(({ key, text, href }) => (
        <span key={key}>
          {' '}
          <Anchor href={href}>{text}</Anchor>
        </span>
      ))}
    </Text>
  )
}
