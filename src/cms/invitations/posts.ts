/*
 * Turns one invitation into messenger posts and an English summary. The Russian posts share
 * buildPost, which fixes the order of the lines and leaves the marking of names and headings to a
 * Markup. PLAIN serves WhatsApp, TAGGED and UNTAGGED serve Telegram. For the tagged post the
 * fields pass through escapeAll before any tag is added. The English summary is put together on
 * its own and uses no Markup.
 */
import { escapeHtml } from '@/ui/text/escape-html.ts'
import { contactOf, hostOf, hostTag, type InvitationFields, plainTitle } from './invitation.ts'

const LINE = '━'.repeat(21)

/** How a messenger is told what stands out. */
interface Markup {
  bold(text: string): string
  italic(text: string): string
  /** A fact with its sign. Where text can't be bold, the sign takes the place of the name. */
  signed(sign: string, name: string, value: string): string
  named(name: string, value: string): string
  tags: string
}

/**
 * Here signed drops the name: the date line reads "📅 1 мая в 19:00", where the Telegram markups
 * give "📅 Дата: 1 мая в 19:00".
 */
const PLAIN: Markup = {
  bold: (text) => text,
  italic: (text) => text,
  signed: (sign, _name, value) => `${sign} ${value}`,
  named: (name, value) => `${name}: ${value}`,
  tags: '#покер #турнир #poker',
}

/**
 * Only mark differs between the two Telegram forms, so names, colons and hashtags stay the same in
 * both.
 */
const forTelegram = (mark: (tag: string, text: string) => string): Markup => ({
  bold: (text) => mark('b', text),
  italic: (text) => mark('i', text),
  signed: (sign, name, value) => `${mark('b', `${sign} ${name}:`)} ${value}`,
  named: (name, value) => `${mark('b', `${name}:`)} ${value}`,
  tags: `${PLAIN.tags} #ELO`,
})

/**
 * Puts the text between the tags as it is, so fields have to be escaped before they get here.
 */
const TAGGED = forTelegram((tag, text) => `<${tag}>${text}</${tag}>`)
const UNTAGGED = forTelegram((_, text) => text)

function buildPost(invitation: InvitationFields, { bold, italic, signed, named, tags }: Markup): string {
  // Rebuy and addon each need both halves: with rebuyInfo "500" and an empty rebuyEndLevel the
  // whole line is left out.
  const { rebuyInfo, rebuyEndLevel, addonInfo, addonLevel } = invitation
  const { timerDuration, lateRegEndLevel, breakInfo } = invitation
  // Null stands for a line to leave out and '' for a blank line to keep, which is why the filter
  // compares with null instead of dropping everything falsy.
  return [
    bold(`✨ ${plainTitle(invitation)}`),
    '',
    signed('📅', 'Дата', `${invitation.date} в ${invitation.time}`),
    signed('📍', 'Место', invitation.location),
    '',
    named('💰 Бай-ин', invitation.buyIn),
    named('🏆 Призовой фонд', invitation.prizePool),
    named('👥 Игроков', invitation.maxPlayers),
    named('🎯 Стартовый стек', invitation.startingChips),
    '',
    italic(invitation.description),
    '',
    LINE,
    '',
    bold('📋 СТРУКТУРА ТУРНИРА:'),
    timerDuration ? named('⏱️ Уровни', timerDuration) : null,
    rebuyInfo && rebuyEndLevel ? named('🔄 Rebuy', `${rebuyInfo} (${rebuyEndLevel})`) : null,
    addonInfo && addonLevel ? named('➕ Addon', `${addonInfo} (${addonLevel})`) : null,
    lateRegEndLevel ? named('📝 Поздняя регистрация', lateRegEndLevel) : null,
    breakInfo ? signed('☕', 'Перерыв', breakInfo) : null,
    '',
    LINE,
    '',
    named('📞 Регистрация', contactOf(invitation)),
    '',
    `${hostTag(invitation)} ${tags}`,
  ]
    .filter((line) => line !== null)
    .join('\n')
}

export const buildWhatsAppPost = (invitation: InvitationFields) => buildPost(invitation, PLAIN)

/**
 * Works on the fields and not on the finished post, where escaping would also turn the post's own
 * b and i tags into visible text.
 */
const escapeAll = (invitation: InvitationFields) =>
  Object.fromEntries(
    Object.entries(invitation).map(([name, text]) => [name, escapeHtml(text)]),
  ) as unknown as InvitationFields

export const buildTelegramPost = (invitation: InvitationFields) => buildPost(escapeAll(invitation), TAGGED)
/** The same where nothing can be bold. */
export const buildTelegramText = (invitation: InvitationFields) => buildPost(invitation, UNTAGGED)

/**
 * Names the format, which the Russian posts don't, and has no part for levels, rebuys or breaks.
 */
export const buildEnglishSummary = (invitation: InvitationFields) =>
  [
    hostOf(invitation).toUpperCase(),
    '',
    plainTitle(invitation),
    invitation.description,
    '',
    `📅 Date: ${invitation.date} at ${invitation.time}`,
    `📍 Location: ${invitation.location}`,
    `💰 Buy-in: ${invitation.buyIn}`,
    `🏆 Prize Pool: ${invitation.prizePool}`,
    `👥 Players: ${invitation.maxPlayers}`,
    `🎯 Starting Stack: ${invitation.startingChips}`,
    `🎮 Format: ${invitation.format}`,
    '',
    `📞 Registration: ${contactOf(invitation)}`,
    '',
    `${hostTag(invitation)} #poker #tournament`,
  ].join('\n')
