import { readFile } from 'node:fs/promises'
import type { Run } from '../server/database/database.ts'

/** All of it comes on top of what there is. */
interface CitySize {
  clubs: number
  players: number
  tournaments: number
  /** Of each tournament. */
  entrants: number
  /** Online tournaments, each with so many hands. */
  online: number
  hands: number
}

/** What a hundred clubs leave behind: 600,000 entries with their results, and 500,000 hands. */
const THREE_YEARS: CitySize = {
  clubs: 94,
  players: 50_000,
  tournaments: 15_000,
  entrants: 42,
  online: 1000,
  hands: 500,
}

/** Adds a city with three years behind it, in which the clubs that are there take part. Only a superuser of the database can. */
export async function addCity(run: Run, size = THREE_YEARS) {
  const figures = Object.entries(size).map(([name, figure]) => `${figure} as ${name}`)
  await run(`create temporary table city_size on commit drop as
    select ${figures.join(', ')}, now() - interval '3 years' as began`)
  await run(await readFile(new URL('./city.sql', import.meta.url), 'utf8'))
}
