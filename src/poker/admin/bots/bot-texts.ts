/** How the bots of one manager speak in its log. */
export interface BotTexts {
  connecting(name: string, address: string): string
  /**
   * The reason may be empty; both sets of texts then leave out the colon too.
   */
  closed(name: string, code: number, reason: string): string
  confidence(percent: number): string
  won(name: string, amount: number): string
}

export const TOURNAMENT_BOTS: BotTexts = {
  connecting: (name) => `🔌 Подключение ${name} к столу...`,
  // An empty reason adds nothing: "(code 1006)" stands alone, while a given one follows the code
  // after a colon.
  closed: (name, code, reason) => `🔴 ${name} отключен (code ${code}${reason && `: ${reason}`})`,
  confidence: (percent) => ` (${percent}% уверенность)`,
  won: (name, amount) => `🏆 ${name} выиграл ${amount}!`,
}

export const CASH_BOTS: BotTexts = {
  connecting: (name, address) => `🔌 Подключение ${name} к ${address}...`,
  // The code is passed in but not shown here.
  closed: (name, _, reason) => `🔴 ${name} отключен${reason && `: ${reason}`}`,
  confidence: (percent) => ` (${percent}%)`,
  won: (name, amount) => `🏆 ${name} выиграл ${amount}💎!`,
}
