/*
 * Paints a result card on a canvas and returns it as a PNG. The avatar and the fonts are awaited
 * first, as a canvas doesn't repaint itself when they arrive late. Then the background, the
 * stripe, the player, the tiles, the tournament and the foot follow with one shared pen, from back
 * to front, because later strokes cover earlier ones. Positions are in units of a card 360 wide,
 * whatever the scale.
 */
import { createLogger } from '@/core/logger.ts'
import { platformHere } from '@/core/site/own-address.ts'
import { platformName } from '@/core/site/platform-name.ts'
import { createPen, loadFonts, type Pen } from '@/ui/pictures/pen.ts'
import { formatNumber, formatSigned } from '@/ui/text/format.ts'
import { getWinRate } from '../history/form.ts'
import { getMedal, type ResultCard } from './card.ts'

const log = createLogger('ResultCard')

const WIDTH = 360
const EDGE = 20
/**
 * 360 less 20 on either side leaves 320.
 */
const INNER = WIDTH - 2 * EDGE
/** Twice as sharp as it is shown, on every device. */
const SCALE = 2

/** A picture leaves the application, so its colours are written out: no club's theme changes them. */
const TEXT = '#f2f2f2'
const QUIET = '#a3a3a3'
const ORANGE = '#ff6b35'
const GOLD = '#f9b208'
const GREEN = '#22c06b'
const RED = '#ef4444'
const TILE = '#2a2a2a'

/**
 * SVG path data, each shape within a square of 24 units; a new one should keep to it.
 */
const ICONS = {
  star: 'M12 3l2.8 5.8 6.2.9-4.5 4.4 1 6.2-5.5-2.9-5.5 2.9 1-6.2L3 9.7l6.2-.9z',
  target: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM12 9a3 3 0 1 0 0 6 3 3 0 0 0 0-6z',
  cup: 'M7 4h10v6a5 5 0 0 1-10 0zM12 15v5M8 20h8M7 6H4q0 5 3 5M17 6h3q0 5-3 5',
  cards: 'M4 7l9-3 5 13-9 3zM15 5l5 1-1 8',
  crown: 'M4 18L3 7l5 4 4-6 4 6 5-4-1 11z',
}

/**
 * Drawn stroke by stroke: pictures that browsers make of a page's elements lose fonts and images, each browser
 * others. Null when it fails; the log says why.
 */
export async function drawCard(card: ResultCard): Promise<Blob | null> {
  try {
    // A picture that can't be loaded comes back as null, so it doesn't stop the card.
    const [avatar] = await Promise.all([loadPicture(card.avatarUrl), loadFonts(Object.values(card).join(''))])
    const hasPlace = Boolean(card.tournamentName || card.clubName)
    // The tiles end at 186 and the tournament's box at 260; either height leaves about 45 below
    // for the foot.
    const height = hasPlace ? 304 : 232
    const sheet = document.createElement('canvas')
    // Setting the size resets a canvas, so the scale and the clip have to come after it.
    sheet.width = WIDTH * SCALE
    sheet.height = height * SCALE
    const canvas = sheet.getContext('2d')
    if (!canvas) throw new Error('no canvas')
    canvas.scale(SCALE, SCALE)
    canvas.beginPath()
    canvas.roundRect(0, 0, WIDTH, height, 20)
    // What lies outside the rounded corners stays transparent in the PNG.
    canvas.clip()
    const pen = createPen(canvas)
    const gradient = (from: string, to: string, x: number, y: number) => {
      const colours = canvas.createLinearGradient(0, 0, x, y)
      colours.addColorStop(0, from)
      colours.addColorStop(1, to)
      return colours
    }
    pen.box(0, 0, WIDTH, height, 0, gradient('#262626', '#121212', WIDTH / 3, height))
    // A club's colour runs into orange; without a club's colour, orange runs into gold.
    const stripe = card.clubColor ? [card.clubColor, ORANGE] : [ORANGE, GOLD]
    pen.box(0, 0, WIDTH, 5, 0, gradient(stripe[0] ?? ORANGE, stripe[1] ?? GOLD, WIDTH, 0))
    drawPlayer(pen, card, avatar)
    drawTiles(pen, card)
    if (hasPlace) drawTournament(pen, card)
    pen.text([...platformName().toUpperCase()].join(' '), EDGE, height - 20, {
      size: 12,
      color: ORANGE,
      isBold: true,
    })
    pen.text(platformHere.host, WIDTH - EDGE, height - 20, { size: 12, color: QUIET, align: 'right' })
    // Awaited inside the try, so that an error thrown by toBlob is caught here too. When encoding
    // fails, toBlob itself hands over null.
    return await new Promise((done) => sheet.toBlob(done, 'image/png'))
  } catch (error) {
    log.error('Error generating card:', error)
    return null
  }
}

/** A picture of another server counts only if it lets itself be copied. */
async function loadPicture(address: string | undefined): Promise<HTMLImageElement | null> {
  if (!address) return null
  const image = new Image()
  // Has to be set before src. An image fetched without it from another server would taint the
  // canvas, and toBlob would throw.
  image.crossOrigin = 'anonymous'
  image.src = address
  return image.decode().then(
    () => image,
    () => null,
  )
}

function drawPlayer(pen: Pen, card: ResultCard, avatar: HTMLImageElement | null) {
  const { playerName, position, totalPlayers, globalRank } = card
  const side = 68
  const top = 24
  if (avatar) pen.picture(avatar, EDGE, top, side, 16)
  else {
    pen.box(EDGE, top, side, side, 16, TILE)
    pen.text(getMedal(position), EDGE + side / 2, top + side / 2 + 2, {
      size: 38,
      color: TEXT,
      align: 'center',
    })
  }
  // 20 + 68 + 14 puts the text at 102, which leaves the name 238 up to the right edge.
  const left = EDGE + side + 14
  pen.text(playerName, left, top + 20, { size: 22, color: TEXT, isBold: true, width: WIDTH - EDGE - left })

  const isPrize = position <= 3
  const place = `${position} место${totalPlayers ? ` / ${totalPlayers}` : ''}`
  const style = { size: 15, color: isPrize ? '#141414' : TEXT, isBold: true }
  // Measured in the style it is drawn in, plus 10 on either side; the world rank then starts 8
  // after the pill.
  const width = pen.measure(place, style) + 20
  pen.box(left, top + 38, width, 24, 12, isPrize ? GOLD : '#3a3a3a')
  pen.text(place, left + 10, top + 51, style)
  if (globalRank) pen.text(`#${globalRank} в мире`, left + width + 8, top + 51, { size: 15, color: QUIET })
}

function drawTiles(pen: Pen, card: ResultCard) {
  const { eloRating, eloChange = 0, prizeRps, gamesPlayed = 0, wins = 0 } = card
  const tiles: [icon: string, label: string, value: string, change?: number][] = [
    [ICONS.star, 'ELO', formatNumber(eloRating), eloChange],
    [ICONS.target, 'WIN RATE', `${getWinRate({ gamesPlayed, wins })}%`],
    prizeRps
      ? [ICONS.cup, 'ПРИЗ', `${formatNumber(prizeRps)} RPS`]
      : [ICONS.cards, 'ИГР', formatNumber(gamesPlayed)],
  ]
  const gap = 8
  // (320 - 16) / 3 is about 101.3, so the third tile ends at 340, exactly at the right edge.
  const width = (INNER - 2 * gap) / 3
  const top = 108
  tiles.forEach(([icon, label, value, change], index) => {
    const left = EDGE + index * (width + gap)
    pen.box(left, top, width, 78, 12, TILE)
    pen.icon(icon, left + 10, top + 11, 13, QUIET)
    pen.text(label, left + 27, top + 18, { size: 12, color: QUIET })
    pen.text(value, left + 10, top + 41, { size: 20, color: TEXT, isBold: true, width: width - 16 })
    // No change, or an unknown one, draws nothing, so here it is either a gain or a loss.
    if (change)
      pen.text(formatSigned(change), left + 10, top + 62, { size: 14, color: change > 0 ? GREEN : RED })
  })
}

function drawTournament(pen: Pen, { tournamentName, clubName, clubColor = ORANGE }: ResultCard) {
  const top = 198
  const left = EDGE + 36
  const width = WIDTH - EDGE - 12 - left
  pen.box(EDGE, top, INNER, 62, 12, '#1e1e1e')
  // A single name sits in the middle of the box, at 32 of 62; two share it at 20 and 44.
  const isAlone = !tournamentName || !clubName
  if (tournamentName) {
    const middle = top + (isAlone ? 32 : 20)
    pen.icon(ICONS.crown, EDGE + 12, middle - 8, 16, GOLD)
    pen.text(tournamentName, left, middle + 1, { size: 16, color: TEXT, isBold: true, width })
  }
  if (clubName) {
    const middle = top + (isAlone ? 32 : 44)
    // A box of 8 with a radius of 4 is a round dot in the club's colour, or orange.
    pen.box(EDGE + 16, middle - 4, 8, 8, 4, clubColor)
    pen.text(clubName, left, middle + 1, { size: 15, color: QUIET, width })
  }
}
