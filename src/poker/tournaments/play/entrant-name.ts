/*
 * Gives the name to show for an entrant, passed through maskBotNameById together with his id;
 * 'Игрок' is used when the name is null or undefined.
 */
import { maskBotNameById } from '../../bots/nicknames.ts'
import type { OnlineEntry } from '../queries.ts'

export const entrantName = ({ player_id, player }: Pick<OnlineEntry, 'player_id' | 'player'>) =>
  maskBotNameById(player_id, player?.name ?? 'Игрок')
