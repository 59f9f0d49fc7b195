import { useEffect } from 'react'
import { useNavigate } from 'react-router'
import { mayGo } from '@/ui/dialogs/unsaved-work.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { counted } from '@/ui/text/format.ts'
import { useHeardClubs } from '../clubs.ts'
import type { ClanSystem } from './use-clan-system.ts'

export const INVITATIONS = ['приглашение', 'приглашения', 'приглашений'] as const

/** Invitations that were announced in this window. They outlive the header, which is drawn anew with each page. */
const told = new Set<string>()

/**
 * Announces new invitations into families: those that waited together, later ones one by one. A family in whose club he isn't
 * has no name before he looks.
 */
export function useInvitationNews(system: ClanSystem, profile: string) {
  const { player, myClan, newInvitations: invitations } = system
  const navigate = useNavigate()
  const { clubs, isHeard } = useHeardClubs((invitations.length && player?.id) || '')
  const ids = invitations.map(({ id }) => id).join()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list counts by whose invitations it holds
  useEffect(() => {
    if (!clubs.data) return
    const isFirst = !told.size
    const fresh = invitations.filter(({ id }) => !told.has(id))
    for (const { id } of fresh) told.add(id)
    const [one] = fresh
    // Whoever comes by a push is led to them already, and would find the message over his answer.
    const isLedThere = isFirst && !myClan && /[?&](tab|part)=clan\b/.test(location.search)
    if (!one || isLedThere) return
    const name = isHeard(one.clan_id) ? ` «${one.clan.name}»` : ''
    // On a phone it lies over the very bell that it speaks of.
    const open = { label: 'Смотреть', accept: async () => (await mayGo()) && navigate(profile), openMs: 5000 }
    if (fresh.length > 1) {
      toast.info(
        `У вас ${counted(fresh.length, INVITATIONS)} в семьи`,
        'Нажмите на колокольчик, чтобы ответить',
        open,
      )
    } else if (isFirst) {
      toast.info(`У вас есть приглашение в семью${name}`, 'Нажмите на колокольчик, чтобы ответить', open)
    } else toast.info(`Приглашение в семью${name}`, 'Вас пригласили вступить в клан!', open)
  }, [ids, !clubs.data])
}
