/*
 * Keeps a list of webhooks in memory and plays the delivery of a test with a timer and a random
 * outcome. The returned functions replace the state and, apart from `test`, confirm the change
 * with a toast; `test` reports through `result`.
 */
import { useTimeout } from '@mantine/hooks'
import { useState } from 'react'
import { randomId } from '@/core/random-id.ts'
import { toast } from '@/ui/feedback/toast.ts'

export interface Webhook {
  id: string
  name: string
  url: string
  events: string[]
  isActive: boolean
}

const DELIVERY_MS = 1000
/**
 * `Math.random()` must exceed 0.1, so about nine tests in ten succeed.
 */
const FAILING_SHARE = 0.1

const tell = (title: string) => toast.info(title, 'Это пример: ничего не сохранено')

/** They live on this page alone, and nothing is sent anywhere. */
export function useWebhooks() {
  const [webhooks, setWebhooks] = useState<Webhook[]>([])
  const [result, setResult] = useState<{ isSuccess: boolean; message: string }>()
  const { start: deliverSoon, clear } = useTimeout((url: string) => {
    const isSuccess = Math.random() > FAILING_SHARE
    setResult({ isSuccess, message: isSuccess ? `Successfully delivered to ${url}` : 'Failed to deliver.' })
  }, DELIVERY_MS)
  return {
    webhooks,
    result,
    create(name: string, url: string, events: string[]) {
      setWebhooks([...webhooks, { id: randomId(), name, url, events, isActive: true }])
      tell('Webhook created')
    },
    flip(flipped: Webhook) {
      const isActive = !flipped.isActive
      // Compares by identity, so it needs an object from the current list: once flipped, a webhook
      // is a new object.
      setWebhooks(webhooks.map((webhook) => (webhook === flipped ? { ...webhook, isActive } : webhook)))
      tell('Webhook updated')
    },
    remove(gone: Webhook) {
      setWebhooks(webhooks.filter((webhook) => webhook !== gone))
      tell('Webhook deleted')
    },
    test({ url }: Webhook) {
      // Drops a delivery still under way, so that its outcome cannot overwrite the "Testing..." of
      // this one.
      clear()
      setResult({ isSuccess: true, message: 'Testing...' })
      deliverSoon(url)
    },
  }
}
