/*
 * Puts the switches for a tournament's tools above the tabs in which those tools are used. Which
 * tools are on and which tab is open come from useOpenTools, except for the deal calculator, which
 * has its own entry in the address. Hand-for-hand belongs to the tournament itself and is read and
 * changed through its hook. The switch row and the tabs work on the same values, so a tool may be
 * turned on from either place. Once the tournament is no longer in play, the switches go and TV
 * Mode is the one tab left usable.
 */
import { Button } from '@mantine/core'
import { Calculator, ChartPie, MessageCircle, TriangleAlert, Tv, Users } from 'lucide-react'
import { useInAddress } from '@/core/site/in-address.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { isInPlay } from '../../tournaments/online-entry.ts'
import type { OnlineTournament } from '../../tournaments/queries.ts'
import { BubbleTab } from './bubble/BubbleTab.tsx'
import { TournamentChat } from './chat/TournamentChat.tsx'
import { useChatModeration } from './chat/use-chat-moderation.ts'
import { DealTab } from './DealTab.tsx'
import { NextHand } from './NextHand.tsx'
import { ToolSwitches } from './ToolSwitches.tsx'
import { TournamentStats } from './TournamentStats.tsx'
import { TvMode } from './tv/TvMode.tsx'
import { useHandForHand } from './use-hand-for-hand.ts'
import { useOpenTools } from './use-open-tools.ts'

/**
 * Serves both as the author id of messages written here and as currentPlayerId in the chat, so the
 * two must match for the moderator's own lines to be recognised.
 */
const ADMIN = 'admin'

/**
 * Builds the toast from the tool's name and its new state.
 */
const tell = (name: string, isOn: boolean) => toast.success(`${name} ${isOn ? 'включён' : 'отключён'}`)

/** What can be done about one tournament while it is played. */
export function TournamentTools({ tournament }: { tournament: OnlineTournament }) {
  // What is on (tv, bubble) is kept apart from what is open (tool), so a tool stays on while
  // another tab is looked at. With no tool set, TV Mode is the open one.
  const [{ tool = 'tv-mode', tv, bubble }, change] = useOpenTools()
  // A phone's Back closes the calculator, and the part that was open before comes back.
  const deal = useInAddress('deal')
  // Held above the tabs, so that messages, mutes and warnings don't depend on the Chat tab being
  // open.
  const chat = useChatModeration(ADMIN)
  // One result feeds both the H-f-H switch and the Bubble tab, which keeps the two in step.
  const handForHand = useHandForHand(tournament)
  // When this is true the open tab is forced to 'tv-mode', whatever tool or deal say, and TvMode
  // is shown even if tv was not switched on.
  const isOver = !isInPlay(tournament.status)

  // A tool that is switched on is opened, too.
  const switchTv = (isOn: boolean) => {
    // Clearing tool opens TV Mode, because 'tv-mode' is its default. Switching off leaves tool
    // alone, so the tab that is open stays open.
    change(isOn ? { tv: 'on', tool: undefined } : { tv: undefined })
    tell('TV Mode', isOn)
  }
  // Here the tab must be named, as it isn't the default. This function shows no toast itself; the
  // switch adds one.
  const switchBubble = (isOn: boolean) =>
    change(isOn ? { bubble: 'on', tool: 'bubble' } : { bubble: undefined })
  // What counts is that the entry is there: a non-null value means on, and the text 'open' isn't
  // compared with anything here. While it is set, 'icm' wins over tool as the open tab.
  const switchDeal = (isOn: boolean) => (isOn ? deal.open('open') : deal.close())

  return (
    <>
      {!isOver && (
        <ToolSwitches
          tools={[
            { label: 'TV Mode', icon: Tv, colour: '#a78bfa', isOn: tv === 'on', onChange: switchTv },
            {
              label: 'Bubble',
              icon: TriangleAlert,
              colour: '#fbbf24',
              isOn: bubble === 'on',
              // The toast is sent from here, so the button inside the empty Bubble tab turns the
              // tool on without one.
              onChange(isOn) {
                switchBubble(isOn)
                tell('Bubble Protection', isOn)
              },
            },
            {
              label: 'H-f-H',
              icon: Users,
              colour: '#f87171',
              isOn: handForHand.isActive,
              isOff: handForHand.isOff,
              onChange: handForHand.toggleHandForHand,
              children: <NextHand tournament={tournament} />,
            },
            {
              label: 'ICM',
              icon: Calculator,
              colour: '#22d3ee',
              isOn: deal.value !== null,
              onChange: switchDeal,
            },
          ]}
        />
      )}
      <PanelTabs
        label="Инструменты турнира"
        value={isOver ? 'tv-mode' : deal.value ? 'icm' : tool}
        onChange={(id) => change({ tool: id })}
        tabs={[
          {
            id: 'tv-mode',
            label: 'TV Mode',
            icon: Tv,
            content:
              tv || isOver ? (
                <TvMode tournament={tournament} />
              ) : (
                <EmptyState icon={Tv} title="Включите TV Mode для начала трансляции">
                  <Button onClick={() => switchTv(true)}>Включить TV Mode</Button>
                </EmptyState>
              ),
          },
          {
            id: 'bubble',
            label: 'Bubble',
            icon: TriangleAlert,
            isOff: isOver,
            content: bubble ? (
              <BubbleTab tournament={tournament} handForHand={handForHand} />
            ) : (
              <EmptyState icon={TriangleAlert} title="Bubble Protection неактивен">
                <Button onClick={() => switchBubble(true)}>Активировать</Button>
              </EmptyState>
            ),
          },
          {
            id: 'icm',
            label: 'ICM Deal',
            icon: Calculator,
            isOff: isOver,
            content: <DealTab tournament={tournament} isOpen={deal.value !== null} onChange={switchDeal} />,
          },
          {
            id: 'chat',
            label: 'Chat',
            icon: MessageCircle,
            isOff: isOver,
            content: (
              <Card
                title="Модерация чата"
                caption="Управление сообщениями турнирного чата. Они остаются на этом экране: игрокам ничего не отправляется."
              >
                <TournamentChat chat={chat} currentPlayerId={ADMIN} />
              </Card>
            ),
          },
          {
            id: 'stats',
            label: 'Stats',
            icon: ChartPie,
            isOff: isOver,
            content: <TournamentStats tournament={tournament} />,
          },
        ]}
      />
    </>
  )
}
