/*
 * Shows a club's Telegram connection as status tiles, quick actions and a fixed list of mini app
 * features. The component holds no state and saves nothing itself: a press on a tile hands that
 * tile's step id to onSetUp, and the button that refreshes the bot calls activate on the
 * activation object from the parent. The notice under the buttons reads that same object, so the
 * button's progress and the reported outcome share one source.
 */
import { Button, Group, SimpleGrid } from '@mantine/core'
import { Bot, Check, Copy, Megaphone, Palette, RefreshCw, Smartphone } from 'lucide-react'
import { copyText } from '@/ui/copying/clipboard.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { ActivationNotice } from './ActivationNotice.tsx'
import { OpenMiniApp } from './OpenMiniApp.tsx'
import type { SetupStep } from './setup-steps.ts'
import classes from './TelegramDashboard.module.css'
import type { Club, ClubBot, MiniAppActivation } from './use-telegram-settings.ts'

/**
 * The texts double as React keys, so two equal entries would clash. The list is the same for every
 * club, whatever it has set up.
 */
const MINI_APP_FEATURES = [
  'Турнирный директор',
  'Таймер с синхронизацией',
  'Регистрация игроков',
  'Рейтинговая система ELO',
  'Система RPS (очки)',
  'Онлайн покер',
  'Realtime обновления',
  'Кастомный брендинг',
  'Автопубликации',
  'Достижения и ранги',
  'Vodered Odurez',
  'Призовые структуры',
]

interface TelegramDashboardProps {
  club: Club
  bot: ClubBot
  /** Where the mini app opens. */
  address: string
  activation: MiniAppActivation
  onSetUp: (step: SetupStep) => void
}

/** What is connected, at a glance, and what is done with it again and again. */
export function TelegramDashboard(props: TelegramDashboardProps) {
  const { club, bot, address, activation, onSetUp } = props
  // The bot is undefined or null until it has loaded or while the club has no row. The empty
  // object then leaves all three values undefined, and the bot and channel tiles show as not set
  // up.
  const { token_stored: hasBot, token_last_four: ending, telegram_channel_id: channel } = bot ?? {}
  // Here isOn mixes booleans with stored texts, as only its truthiness matters. The const
  // assertion keeps each id a literal type, which onSetUp needs to accept it as a SetupStep. With
  // a token ending in 4f2K the first tile reads ●●●●4f2K.
  const tiles = [
    { id: 'bot', title: 'Бот', icon: Bot, isOn: hasBot, text: hasBot ? `●●●●${ending}` : 'Не настроен' },
    { id: 'channel', title: 'Канал', icon: Megaphone, isOn: channel, text: channel || 'Не указан' },
    {
      id: 'miniapp',
      title: 'Mini App',
      icon: Smartphone,
      isOn: club.mini_app_enabled,
      text: club.mini_app_enabled ? 'Активен' : 'Выключен',
    },
    {
      id: 'branding',
      title: 'Брендинг',
      icon: Palette,
      isOn: club.logo_url,
      text: club.logo_url ? 'Настроен' : 'По умолчанию',
    },
  ] as const
  // Refreshing the bot needs a stored token as well as an address, since activate sends that
  // address to the bot; copying needs the address alone.
  return (
    <>
      <SimpleGrid cols={{ base: 2, sm: 4 }}>
        {tiles.map(({ id, title, icon: Icon, isOn, text }) => (
          <Card
            key={id}
            title={title}
            caption={text}
            tone={isOn ? 'live' : undefined}
            leading={<Icon size={20} aria-hidden />}
            onClick={() => onSetUp(id)}
          />
        ))}
      </SimpleGrid>
      <Card title="Быстрые действия">
        <Group gap="sm">
          <OpenMiniApp address={address} />
          <Button
            variant="default"
            disabled={!address}
            leftSection={<Copy size={18} aria-hidden />}
            onClick={() => copyText(address, 'URL Mini App скопирован')}
          >
            Копировать URL
          </Button>
          <Button
            variant="default"
            disabled={!hasBot || !address}
            loading={activation.isActivating}
            leftSection={<RefreshCw size={18} aria-hidden />}
            onClick={() => activation.activate(address)}
          >
            Обновить бота
          </Button>
        </Group>
        <ActivationNotice activation={activation} />
      </Card>
      <Card title="Функции Mini App для игроков">
        <ul className={classes.features}>
          {MINI_APP_FEATURES.map((feature) => (
            <li key={feature}>
              <Check size={18} aria-hidden /> {feature}
            </li>
          ))}
        </ul>
      </Card>
    </>
  )
}
