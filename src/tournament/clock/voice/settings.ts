/*
 * Turns a stored settings row, or null, into a complete settings object. The defaults serve twice:
 * as the fallback for each field and as the list of fields to read, so columns outside them, such
 * as `user_id`, are dropped.
 */
import type { Tables } from '@/core/backend/database.types.ts'
import type { WarningSwitches } from '../announcements.ts'

type VoiceSettingsRecord = Tables<'voice_settings'>

type Stored = Omit<VoiceSettingsRecord, 'id' | 'user_id' | 'updated_at' | 'warning_intervals'>

export type VoiceSettings = { [Field in keyof Stored]: NonNullable<Stored[Field]> } & {
  warning_intervals: WarningSwitches
}

/**
 * Replaces only null or missing values: a stored false or a volume of 0 stands.
 * `warning_intervals` is taken whole, not merged switch by switch.
 */
export const DEFAULT_VOICE_SETTINGS: VoiceSettings = {
  voice_enabled: true,
  voice_language: 'ru',
  confidence_threshold: 0.7,
  auto_confirm_critical: false,
  volume_level: 80,
  voice_speed: 1,
  voice_provider: 'elevenlabs',
  elevenlabs_voice: 'Aria',
  browser_tts_fallback: true,
  warning_intervals: {
    five_minutes: true,
    two_minutes: true,
    one_minute: true,
    thirty_seconds: true,
    ten_seconds: true,
  },
}

/**
 * A setting missing from the defaults would be missing from the result too, in spite of the cast
 * there.
 */
const FIELDS = Object.keys(DEFAULT_VOICE_SETTINGS) as (keyof VoiceSettings)[]

/** An account's row over the defaults, field by field. */
export const readVoiceSettings = (row: VoiceSettingsRecord | null): VoiceSettings =>
  Object.fromEntries(
    FIELDS.map((field) => [field, row?.[field] ?? DEFAULT_VOICE_SETTINGS[field]]),
  ) as VoiceSettings
