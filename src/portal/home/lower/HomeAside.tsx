/*
 * Fills the lower part of the side column with the month's risers, the platform's figures, an
 * invitation to play and, for visitors, a card to sign up. Each figure comes from its own query,
 * so the cards don't wait for one another: risers appear once their overview is there, while the
 * figures are drawn at once and filled in as answers arrive.
 */
import { Button, Group } from '@mantine/core'
import { Crown, Trophy, UserPlus, Users, Zap } from 'lucide-react'
import { Link } from 'react-router'
import { usePublicClubs } from '@/club/public-clubs.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useTranslation } from '@/core/texts/texts.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { AnimatedCounter } from '@/ui/figures/AnimatedCounter.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RevealOnScroll } from '@/ui/scrolling/RevealOnScroll.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { MonthRisers } from '../../cross-rating/MonthRisers.tsx'
import { useCrossRatingOverview } from '../../cross-rating/queries.ts'
import { AllLink } from '../AllLink.tsx'
import { useLeaders } from './leaders.ts'

/** Who is on the rise, how large the platform is, and the way in for those who only look. */
export default function HomeAside() {
  const { t } = useTranslation()
  // `loading` keeps the sign-up card back until the session is known; without it a signed-in
  // player could see the card for a moment.
  const { user, loading } = useAuth()
  const { data: overview } = useCrossRatingOverview()
  const { data: board } = useLeaders()
  const { data: tournaments } = useTournaments()
  const { data: clubs } = usePublicClubs()
  // A count stays undefined until its query has answered and is drawn as a dash, while a real 0 is
  // shown as a number. That is why the test below is for undefined and not for a falsy value. `as
  // const` keeps each entry a tuple, so that label, icon and count have their own types.
  const counts = [
    ['Игроков', Users, board?.ranked],
    ['Турниров', Trophy, tournaments?.length],
    ['Клубов', Crown, clubs?.length],
  ] as const
  // The delays grow by 0.05 from card to card, from 0.15 to 0.3, so that they appear one after
  // another down the column. A card put in between needs a delay between its neighbours'.
  return (
    <>
      {overview && (
        <RevealOnScroll delay={0.15}>
          <MonthRisers risers={overview.risers} actions={<AllLink to="/cross-rating">Рейтинг</AllLink>} />
        </RevealOnScroll>
      )}
      <RevealOnScroll delay={0.2}>
        <Card level={2} title="Платформа">
          <Figures
            isPlain
            items={counts.map(([label, Icon, count]) => [
              label,
              <Group key={label} gap="xs">
                <Icon size={18} aria-hidden />
                {count === undefined ? '—' : <AnimatedCounter value={count} />}
              </Group>,
            ])}
          />
        </Card>
      </RevealOnScroll>
      <RevealOnScroll delay={0.25}>
        <Card
          level={2}
          title={t('home.joinGame')}
          caption={t('home.joinGameHint')}
          actions={<Zap size={20} aria-hidden />}
          footer={
            <Button component={Link} to="/tournaments" variant="default" fullWidth>
              {t('home.playBtn')}
            </Button>
          }
        />
      </RevealOnScroll>
      {!user && !loading && (
        <RevealOnScroll delay={0.3}>
          <Card
            level={2}
            title="Создать аккаунт"
            caption="Следи за рейтингом и турнирами"
            actions={<UserPlus size={20} aria-hidden />}
            to="/auth"
          />
        </RevealOnScroll>
      )}
    </>
  )
}
