/*
 * Offers a form with one field, the mini app's address, and has the bot configured with it. The
 * text lives in this component, while the call, its progress and its outcome live in
 * `useBotConfiguration`. Submitting passes the address to `configure`, and the card then shows
 * either the failure's text or the answer with its instructions.
 */
import { Alert, Anchor, Button, List, Loader, Stack, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import { Link } from 'react-router'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { useBotConfiguration } from './platform-bot.ts'

/** Has the platform's bot open the mini app. */
export default function TelegramBotConfigTab() {
  const [address, setAddress] = useState(`${location.origin}/telegram`)
  const { configure, isConfiguring, failure, answer } = useBotConfiguration()
  // Tied to the form and not to the button, so that Enter in the field takes the same way. A
  // disabled submit button also keeps Enter from submitting, which covers a running call and an
  // empty address.
  const submit = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and load the page anew, losing the state
    // and the answer.
    event.preventDefault()
    configure(address)
  }
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title="Telegram Bot" />
      <Card
        title="Настройка Telegram Mini App"
        caption="Автоматическая настройка бота для запуска приложения с домашнего экрана"
      >
        <Stack component="form" onSubmit={submit}>
          <TextInput
            label="URL мини-приложения"
            description="Укажите URL вашего развернутого приложения с путем /telegram"
            placeholder="https://example.com/telegram-mini-app"
            value={address}
            onChange={(event) => setAddress(event.currentTarget.value)}
          />
          <Button
            type="submit"
            ml="auto"
            w="var(--submit-width, 100%)"
            disabled={isConfiguring || !address}
            leftSection={isConfiguring && <Loader size="xs" color="gray" />}
          >
            {isConfiguring ? 'Настройка...' : 'Настроить бота'}
          </Button>
        </Stack>
        {failure && (
          <Alert color="danger" role="alert">
            {failure}
          </Alert>
        )}
        {answer && (
          <Alert color="live" role="status" title={answer.message}>
            {answer.bot_username && <p>Бот: @{answer.bot_username}</p>}
            Инструкции:
            <List type="ordered">
              {answer.instructions?.map((step) => (
                <List.Item key={step}>{step}</List.Item>
              ))}
            </List>
          </Alert>
        )}
        <Anchor component={Link} to="/bot-check">
          Состояние бота и пошаговая инструкция
        </Anchor>
      </Card>
    </Stack>
  )
}
