/*
 * Keeps the poker choices of this device as one record of the device settings and gives them to
 * components. Loading and saving use the same key and the same defaults, and both log what fails.
 * The hook reads the record, looks up the table theme and card back that its ids stand for, and
 * hands out the functions that change it.
 */
import { useEffect } from 'react'
import { loadDeviceSettings, saveDeviceSettings, useDeviceSettings } from '@/core/device/settings.ts'
import { createLogger } from '@/core/logger.ts'
import { CARD_BACKS, TABLE_THEMES } from './themes.ts'

const log = createLogger('PokerPreferences')

/** How tables look and behave on this device. */
export interface PokerPreferences {
  tableTheme: string
  cardBack: string
  cardStyle: string
  tableGlowStyle: string
  /** By how many places the seats are turned for a viewer who has no seat. */
  preferredSeatRotation: number
  showBetAmounts: boolean
  showPotOdds: boolean
  autoMuckLosingHand: boolean
  showHandStrength: boolean
  displayFormat: 'chips' | 'bb'
  soundEnabled: boolean
  /** From 0 to 1. */
  soundVolume: number
  fastAnimations: boolean
  showConfetti: boolean
}

export const DEFAULT_POKER_PREFERENCES: PokerPreferences = {
  tableTheme: 'midnight',
  cardBack: 'brennick-orange',
  cardStyle: 'classic',
  tableGlowStyle: 'cyberpunk',
  preferredSeatRotation: 0,
  showBetAmounts: true,
  showPotOdds: false,
  autoMuckLosingHand: true,
  showHandStrength: true,
  displayFormat: 'chips',
  soundEnabled: true,
  soundVolume: 0.7,
  fastAnimations: false,
  showConfetti: true,
}

const KEY = 'poker-preferences'

export const loadPokerPreferences = () =>
  loadDeviceSettings(KEY, DEFAULT_POKER_PREFERENCES, (error) =>
    log.error('Failed to load poker preferences:', error),
  )

/**
 * Takes just the fields that change. An error ends in the log, so a caller can't tell that a
 * choice wasn't kept.
 */
function save(changes: Partial<PokerPreferences>) {
  try {
    saveDeviceSettings(KEY, DEFAULT_POKER_PREFERENCES, changes)
  } catch (error) {
    log.error('Failed to save poker preferences:', error)
  }
}

const updatePreference = <Key extends keyof PokerPreferences>(key: Key, value: PokerPreferences[Key]) =>
  save({ [key]: value })

const resetPreferences = () => save(DEFAULT_POKER_PREFERENCES)

/**
 * An id that no entry has gives the fallback, so the hook can hand out a theme and a back whatever
 * the record says.
 */
const find = <Entry extends { id: string }>(entries: readonly Entry[], id: string, otherwise: Entry) =>
  entries.find((entry) => entry.id === id) ?? otherwise

let isComplete = false

/** All components share one record. */
export function usePokerPreferences() {
  const preferences = useDeviceSettings(loadPokerPreferences)

  // A record from before the newest choices gets them once a page.
  useEffect(() => {
    // The empty change alters no choice. The flag stands outside the hook, so the first component
    // to mount does this for the others, and it is set even if saving failed: there is no second
    // try before the page is loaded again.
    if (!isComplete) save({})
    isComplete = true
  }, [])

  return {
    preferences,
    updatePreference,
    resetPreferences,
    currentTableTheme: find(TABLE_THEMES, preferences.tableTheme, TABLE_THEMES[0]),
    currentCardBack: find(CARD_BACKS, preferences.cardBack, CARD_BACKS[0]),
  }
}
