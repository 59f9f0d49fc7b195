/*
 * Runs the receipt functions of a test backend against a local HTTP server that plays the receipt
 * service. The server notes each question in `asked` and replies with whatever `answer` holds at
 * that moment, so a test steers success, refusal or a broken line by assigning that variable
 * between calls. Both tests share the backend, the one settings row, `answer` and `asked`.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, expect, it, vi } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const kit = await startTestBackend()
const { clients, database, players } = kit

/** What the service was asked, and how it answers; null breaks the line off after the question. */
const asked: { id: string; [field: string]: unknown }[] = []
let answer: object | null = { success: true }
const service = createServer(async (request, response) => {
  // The reply repeats the whole question, keys included. That is what lets the first test see that
  // the caller gets `***` in their place.
  const question = JSON.parse(Buffer.concat(await request.toArray()).toString())
  asked.push(question)
  if (answer) response.end(JSON.stringify({ ...question, ...answer }))
  else response.destroy()
})
// Port 0 lets the system pick a free port, so the address can be read only once the server is
// listening.
await new Promise<void>((opened) => service.listen(0, '127.0.0.1', opened))
vi.stubEnv('FISCAL_SERVICE_URL', `http://127.0.0.1:${(service.address() as AddressInfo).port}`)
afterAll(async () => {
  vi.unstubAllEnvs()
  service.close()
  await kit.close()
})

/**
 * Each call sends the complete config for the same row, so a flag from an earlier call is gone
 * unless it is passed again. The quotation marks and the line break in the keys have to survive
 * storage and JSON.
 */
const keepSettings = (config: object) =>
  clients.admin.from('cms_integrations').upsert(
    {
      integration_name: 'orange_data',
      integration_type: 'fiscal',
      config: { inn: '7700', organization_email: 'club@example.com', ...config } as never,
      api_keys: { api_key: 'stored "key"', sign_key: 'sign\nlines' },
      is_active: true,
    },
    { onConflict: 'integration_name' },
  )

it('uses the stored keys of the receipt service, and keeps them even where the service repeats them', async () => {
  await keepSettings({})
  const admin = await kit.signIn('admin')
  const call = async (name: string) => {
    const { data, response } = await admin.functions.invoke(name, { body: { inn: '7700' } })
    return data ?? response?.json()
  }
  expect(await call('orange-data-test')).toMatchObject({
    success: true,
    response: { action: 'test', inn: '7700', api_key: '***', sign_key: '***' },
  })
  expect(await call('orange-data-receipt')).toEqual({ success: true })
  answer = { success: false, message: 'ИНН не найден' }
  expect(await call('orange-data-test')).toMatchObject({ success: false })
  expect(await call('orange-data-receipt')).toEqual({
    success: false,
    error: 'Служба чеков отказала: ИНН не найден',
  })
  answer = null
  expect(await call('orange-data-receipt')).toEqual({ success: false, error: 'Служба чеков не отвечает' })
})

it('registers one receipt for each payment, also after a lost answer and a refusal', async () => {
  const buy = () => clients.player.rpc('purchase_diamonds', { p_player_id: players.player, p_rubles: 100 })
  const send = () => clients.service.functions.invoke('send-receipts')
  const readReceipts = async () =>
    (await clients.admin.from('fiscal_receipts').select('id, amount, status, problem, document')).data
  // Moves the last attempt back instead of really waiting.
  const waitAMinute = () =>
    database.run(`update fiscal_receipts set tried_at = tried_at - interval '1 minute'`)
  await database.run(
    `insert into cms_settings (setting_key, setting_value) values ('diamonds_without_payment', 'true')`,
  )
  // Nothing was paid for these, and nobody may be told that it was.
  await keepSettings({ test_mode: false })
  await buy()
  await keepSettings({ test_mode: true, auto_fiscalization: false })
  await buy()
  expect(await readReceipts()).toEqual([])

  await keepSettings({ test_mode: true })
  await buy()
  // Drops the questions of the first test. From here the count is one lost answer, one refusal and
  // one success, which makes three.
  asked.length = 0
  answer = null
  await send()
  // This run comes right after a failed attempt and must not ask again, so `asked` stays at one
  // until `waitAMinute`.
  await send()
  expect(await readReceipts()).toMatchObject([{ status: 'pending', problem: 'Служба чеков не отвечает' }])
  expect(asked).toHaveLength(1)

  answer = { success: false, message: 'Касса закрыта' }
  await waitAMinute()
  await send()
  const [receipt] = (await readReceipts()) ?? []
  expect(receipt).toMatchObject({ status: 'error', problem: 'Служба чеков отказала: Касса закрыта' })

  answer = { success: true, document: '12345' }
  // An update that matches no permitted row gives an empty list and not an error, hence the checks
  // on `data`.
  const sendAgain = (client: typeof clients.admin) =>
    client
      .from('fiscal_receipts')
      .update({ status: 'pending', tried_at: null })
      .eq('id', receipt?.id ?? '')
      .select('id')
  expect((await sendAgain(clients.player)).data).toEqual([])
  expect((await sendAgain(clients.admin)).data).toHaveLength(1)
  // Two runs at once must share one question between them; a second one would make `asked` four
  // long below.
  await Promise.all([send(), send()])
  // The 100 roubles of the purchase appear as 10 000, in hundredths of a rouble.
  expect(await readReceipts()).toEqual([
    { id: receipt?.id, amount: 10_000, status: 'fiscal', problem: null, document: '12345' },
  ])
  expect((await sendAgain(clients.admin)).data).toEqual([])
  expect(asked.map(({ id }) => id)).toEqual(Array(3).fill(receipt?.id))
  expect(asked[2]).toMatchObject({
    action: 'receipt',
    test_mode: true,
    inn: '7700',
    amount: 10_000,
    items: [{ name: 'Алмазы: 500', price: 10_000, quantity: 1, vat: 'none' }],
  })
})
