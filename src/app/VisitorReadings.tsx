import { useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { keepReadings } from '@/offline/readings.ts'

/** Lets somebody without an account open once more what he has just read, though no server answers. */
export default function VisitorReadings() {
  const queries = useQueryClient()
  useEffect(() => keepReadings(queries, 'visitor'), [queries])
  return null
}
