/*
 * Plays a demo hand step by step. The whole game is one state value: startGame creates it, and the
 * entry of NEXT_STEPS for the current phase turns it into the following one. Dealt only displays
 * that value, with the card style, card back and table colour from the user's preferences. Cards
 * and results are matched by the player's index.
 */
import { Badge, Button } from '@mantine/core'
import { Shuffle } from 'lucide-react'
import { useState } from 'react'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { DeckCard } from '../../cards/deck.ts'
import { RANK_CHARS } from '../../cards/names.ts'
import { PlayingCard } from '../playing-cards/PlayingCard.tsx'
import { usePokerPreferences } from '../preferences.ts'
import { type DealtGame, NEXT_STEPS, startGame } from './dealt-game.ts'
import classes from './PokerEngineDemo.module.css'

/**
 * Builds the short code PlayingCard takes: the rank's character, then the first letter of the
 * suit, so a suit spelled "hearts" ends in "h".
 */
const toCode = ({ rank, suit }: DeckCard) => `${RANK_CHARS[rank]}${suit.charAt(0)}`

/** Deals a whole hand to four players and says who wins it and with what. */
export function PokerEngineDemo() {
  const [game, setGame] = useState<DealtGame>()
  // Undefined before the first deal and in a phase that has no following step. Then the button for
  // a step is gone and the one for a new game becomes the filled one.
  const next = game && NEXT_STEPS[game.phase]
  return (
    <Card title="Покерный движок - Демо">
      <div className={classes.buttons}>
        {next && <Button onClick={() => setGame(next.take(game))}>{next.label}</Button>}
        <Button
          variant={next ? 'default' : 'filled'}
          leftSection={<Shuffle size={18} aria-hidden />}
          onClick={() => setGame(startGame())}
        >
          Новая игра
        </Button>
      </div>
      {game && <Dealt game={game} />}
    </Card>
  )
}

/**
 * Mounted only once a game exists, so it needs no case for a missing one.
 */
function Dealt({ game }: { game: DealtGame }) {
  const { phase, deck, board, hands, evaluations, winners } = game
  // The preferences are read here and not stored in the game, so a changed card style or table
  // colour applies to a hand already dealt.
  const { preferences, currentCardBack, currentTableTheme } = usePokerPreferences()
  const useFourColor = preferences.cardStyle === 'fourcolor'
  return (
    <>
      <section className={classes.board} style={{ background: currentTableTheme.color }}>
        <h4>Общие карты (борд)</h4>
        <div className={classes.cards}>
          {board.length
            ? board.map((card) => (
                <PlayingCard key={card.id} card={toCode(card)} size="board" useFourColor={useFourColor} />
              ))
            : 'Ожидание флопа...'}
        </div>
      </section>
      <ol className={classes.players}>
        {hands.map((hand, index) => {
          // Hands, evaluations and winners share one order. While a player has no evaluation his
          // cards stay face down and no combination is named; as soon as there is one, both appear
          // together.
          const evaluation = evaluations[index]
          // Winners holds indexes of players, and several can be in it, so with a split pot each
          // of them gets the badge.
          const isWinner = winners.includes(index)
          // The id of the first card serves as key, as no two hands hold the same card of a deck.
          return (
            <li key={hand[0]?.id} data-winner={isWinner || undefined}>
              <header>
                <b>Игрок {index + 1}</b>
                {isWinner && (
                  <Badge variant="filled" color="warning">
                    Победитель
                  </Badge>
                )}
              </header>
              <div className={classes.cards}>
                {hand.map((card) => (
                  <PlayingCard
                    key={card.id}
                    card={toCode(card)}
                    faceDown={!evaluation}
                    size="showdown"
                    back={currentCardBack}
                    useFourColor={useFourColor}
                  />
                ))}
              </div>
              {evaluation && (
                <div>
                  <Badge variant="outline" color="gray">
                    {evaluation.name}
                  </Badge>
                  <p>{evaluation.description}</p>
                </div>
              )}
            </li>
          )
        })}
      </ol>
      <p className={classes.status} role="status">
        <span>Фаза: {phase.toUpperCase()}</span>
        <span>Карт в колоде: {deck.length}</span>
      </p>
    </>
  )
}
