/*
 * Reads a player's diamonds and whether any are sold. useWallet fetches the totals and the latest
 * movements together and follows changes to them, while readBalance makes a fresh request for the
 * balance alone. A player without a wallet row counts as having zero in both, but only readWallet
 * asks the backend to create the row.
 */
import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

/**
 * Both the limit of the query and the length at which the history is headed as the last ones, so
 * the two can't drift apart.
 */
export const SHOWN_MOVEMENTS = 20

export type DiamondTransaction = Pick<
  Tables<'diamond_transactions'>,
  'id' | 'amount' | 'transaction_type' | 'created_at'
>

interface DiamondWalletRecord {
  balance: number
  total_purchased: number
  total_spent: number
  total_won: number
}

interface Wallet extends DiamondWalletRecord {
  movements: DiamondTransaction[]
}

/**
 * Stands in for a wallet that has no row yet.
 */
const EMPTY: DiamondWalletRecord = { balance: 0, total_purchased: 0, total_spent: 0, total_won: 0 }

/**
 * The two reads don't depend on each other, so they run in parallel; if either fails, the whole
 * wallet fails.
 */
async function readWallet(playerId: string): Promise<Wallet> {
  const [wallet, movements] = await Promise.all([
    unwrap<DiamondWalletRecord | null>(
      backendClient
        .from('diamond_wallets')
        .select('balance, total_purchased, total_spent, total_won')
        .eq('player_id', playerId)
        .maybeSingle(),
    ),
    unwrap(
      backendClient
        .from('diamond_transactions')
        .select('id, amount, transaction_type, created_at')
        .eq('player_id', playerId)
        .order('created_at', { ascending: false })
        .limit(SHOWN_MOVEMENTS),
    ),
  ])
  // Other screens expect that whoever has opened the wallet has a row.
  if (!wallet) await unwrap(backendClient.rpc('ensure_diamond_wallet', { p_player_id: playerId }))
  // Spreading null adds nothing, so a missing row leaves the zeros; an existing one overrides
  // them. The order matters: with EMPTY last, every balance would read 0.
  return { ...EMPTY, ...wallet, movements }
}

/** A player's diamonds and their last movements. */
export const useWallet = (playerId: string) =>
  useLiveQuery({
    queryKey: ['player', playerId, 'wallet'],
    queryFn: () => readWallet(playerId),
    follows: `own:${playerId}:wallet`,
  })

/** Asked just before something is paid, by pages that show no wallet. */
export async function readBalance(playerId: string): Promise<number> {
  const wallet = await unwrap(
    backendClient.from('diamond_wallets').select('balance').eq('player_id', playerId).maybeSingle(),
  )
  // No row means nothing to pay with, so callers get a number and needn't handle null.
  return wallet?.balance ?? 0
}

/** Whether diamonds can be bought here. */
export const readSellsDiamonds = () => unwrap(backendClient.rpc('sells_diamonds'))
/**
 * The key names no player, so components that ask share one cached answer.
 */
export const useSellsDiamonds = () => useQuery({ queryKey: ['sells diamonds'], queryFn: readSellsDiamonds })
