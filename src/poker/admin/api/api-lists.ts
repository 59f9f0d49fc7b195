/**
 * Holds the sample data of the API screen: the endpoints, written as short tuples and then turned
 * into objects, and the events a webhook can be given.
 */
const ENDPOINTS = [
  ['/api/tables', 'GET', 'List all active tables', '100/min'],
  ['/api/tables/:id', 'GET', 'Get table details and players', '200/min'],
  ['/api/tournaments', 'GET', 'List all tournaments', '100/min'],
  ['/api/tournaments/:id/standings', 'GET', 'Get tournament standings', '50/min'],
  ['/api/players/:id/stats', 'GET', 'Get player statistics', '100/min'],
  ['/api/hands/:id', 'GET', 'Get hand history details', '200/min'],
  ['/ws/table/:id', 'WS', 'WebSocket connection for real-time table updates', '1 connection'],
  ['/ws/tournament/:id', 'WS', 'WebSocket for tournament events', '1 connection'],
] as const

/**
 * `as const` above keeps each method a literal type, which lets `Endpoints` use it as a key of its
 * colours.
 */
export const API_ENDPOINTS = ENDPOINTS.map(([path, method, description, rateLimit]) => ({
  path,
  method,
  description,
  rateLimit,
}))

/**
 * Each string is the key, the value and the label of its chip.
 */
export const WEBHOOK_EVENTS = [
  'hand.started',
  'hand.completed',
  'player.joined',
  'player.left',
  'player.eliminated',
  'tournament.started',
  'tournament.completed',
  'level.changed',
  'payout.processed',
]
