/** How long somebody has to act: his turn, or what he has saved up once that is over. */
export interface Turn {
  /** Milliseconds of the backend's time. */
  endsAt: number
  /** Of the whole turn, in seconds. */
  length: number
  isTimeBank?: boolean
}
