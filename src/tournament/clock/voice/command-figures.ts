/*
 * Sums up a list of logged commands for the analytics screen in plain figures, with no state of
 * its own.
 */
import type { VoiceCommandLogEntry } from './queries.ts'

/**
 * Only the fields that are counted, so tests needn't build whole log rows.
 */
type Command = Pick<VoiceCommandLogEntry, 'command' | 'success' | 'execution_time_ms'>

export const commandLabel = (command: string) => command.replace('_', ' ')

/** How the assistant did over these commands. */
export function countCommands(commands: readonly Command[]) {
  // Also guards the divisions below: with no commands, the percentage and average are 0 instead of
  // NaN.
  const total = commands.length
  const successful = commands.filter(({ success }) => success).length
  const time = commands.reduce((sum, { execution_time_ms }) => sum + (execution_time_ms ?? 0), 0)
  // Counted by the raw command; the label is made afterwards.
  const kinds = new Map<string, number>()
  for (const { command } of commands) kinds.set(command, (kinds.get(command) ?? 0) + 1)
  return {
    total,
    successful,
    failed: total - successful,
    successPercent: total ? Math.round((successful / total) * 100) : 0,
    averageMs: total ? Math.round(time / total) : 0,
    /** In the order in which they first occur. */
    kinds: Array.from(kinds, ([command, count]) => ({ command: commandLabel(command), count })),
  }
}
