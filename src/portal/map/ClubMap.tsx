/*
 * Creates a Leaflet map once its element exists, then lets small components work on it through
 * effects: one adds the streets, one stands for each marker, and two move the view. React owns the
 * contents of the popups, Leaflet the rest of the drawing. Each effect that adds something to the
 * map also returns the cleanup that takes it off.
 */
import 'leaflet/dist/leaflet.css'
import { useReducedMotion, useWindowEvent } from '@mantine/hooks'
import type { LatLngTuple } from 'leaflet'
import { useCallback, useEffect, useEffectEvent, useState } from 'react'
import { createPortal } from 'react-dom'
import { Link } from 'react-router'
import { ClubAddress } from '@/club/ClubAddress.tsx'
import { MAP_TILES } from '@/core/site/settings.ts'
import { type Axis, decideAxis } from '@/ui/scrolling/axis.ts'
import { counted, PLAYERS, TOURNAMENTS } from '@/ui/text/format.ts'
import classes from './ClubMap.module.css'
import { Attribution, Marker, StreetMap, TileLayer } from './leaflet.ts'
import type { PlacedClub } from './map-clubs.ts'
import { createClubMarkerIcon } from './marker.ts'

/**
 * Latitude first, then longitude, as Leaflet expects. Used when no placed club is there at the
 * start.
 */
const CITY_CENTRE: LatLngTuple = [55.7558, 37.6173]
const CITY_ZOOM = 12
const STREET_ZOOM = 14
const FLIGHT_S = 1.2
const EDGE_PX = 40

const SOURCE =
  '© <a href="https://www.openstreetmap.org/copyright" target="_blank" rel="noopener noreferrer">OpenStreetMap</a>'

interface ClubMapProps {
  clubs: readonly PlacedClub[]
  /**
   * Also undefined when a club is chosen that has no coordinates.
   */
  chosen: PlacedClub | undefined
  onChoose: (id: string) => void
}

const placeOf = ({ latitude, longitude }: PlacedClub): LatLngTuple => [latitude, longitude]

/** One finger that goes up or down scrolls the page. One that begins sideways moves the map, and so do two. */
function leaveScrollingToPage(frame: HTMLElement) {
  let finger: { x: number; y: number; axis?: Axis } | undefined
  frame.addEventListener('touchstart', ({ touches: [touch, other] }) => {
    // A second finger clears the start point, so the moves of both reach the map. Lifting one of
    // them doesn't set it again; that takes a new touch.
    finger = touch && !other ? { x: touch.clientX, y: touch.clientY } : undefined
  })
  frame.addEventListener('touchmove', (event) => {
    const [touch] = event.changedTouches
    if (!finger || !touch) return
    finger.axis = decideAxis(finger.axis, touch.clientX - finger.x, touch.clientY - finger.y)
    // Leaflet follows a drag from the document, above this frame, so a stopped event never gets
    // there. A move whose axis is still undecided is held back, too.
    if (finger.axis !== 'across') event.stopPropagation()
  })
}

/** The clubs where they stand, also while the map beneath them can't be loaded. */
export default function ClubMap({ clubs, chosen, onChoose }: ClubMapProps) {
  const [map, setMap] = useState<StreetMap>()
  // Taken once. If it followed `clubs`, each search would change `draw`, and the map would be
  // removed and built anew.
  const [center] = useState(() => (clubs[0] ? placeOf(clubs[0]) : CITY_CENTRE))
  // React calls this ref with the element and later runs the returned cleanup. It has to stay the
  // same function between renders, or every render would rebuild the map.
  const draw = useCallback(
    (frame: HTMLDivElement) => {
      const drawn = new StreetMap(frame, { center, zoom: CITY_ZOOM, attributionControl: false })
      leaveScrollingToPage(frame)
      setMap(drawn)
      return () => void drawn.remove()
    },
    [center],
  )
  return (
    <div ref={draw} className={classes.map}>
      {map && (
        <>
          <Streets map={map} />
          {clubs.map((club) => (
            <ClubMarker key={club.id} map={map} club={club} onChoose={onChoose} />
          ))}
          <KeepInView map={map} clubs={clubs} />
          <MapFlyToClub map={map} club={chosen} />
        </>
      )}
    </div>
  )
}

interface OnMap {
  map: StreetMap
}

/**
 * Zoom 0 has a single tile, 0/0, with the whole world on it. A template ending in
 * `{z}/{x}/{y}{r}.png` would end in `0/0/0.png`.
 */
const WORLD = MAP_TILES.replace(/\{[zxy]\}/g, '0')
  .replace('{s}', 'a')
  .replace('{r}', '')

/** The streets. One picture of the whole world shows whether their server answers; otherwise it isn't asked for more. */
function Streets({ map }: OnMap) {
  const [state, setState] = useState<'asked' | 'there' | 'away'>('asked')
  // Going back to `asked` takes the tiles off the map, if they were there, and tries the picture
  // again.
  useWindowEvent('online', () => setState('asked'))
  useEffect(() => {
    if (state !== 'asked') return
    const world = new Image()
    world.onload = () => setState('there')
    world.onerror = () => setState('away')
    world.src = WORLD
  }, [state])
  useEffect(() => {
    if (state !== 'there') return
    const parts = [new Attribution({ prefix: false }), new TileLayer(MAP_TILES, { attribution: SOURCE })]
    for (const part of parts) part.addTo(map)
    return () => {
      for (const part of parts) part.remove()
    }
  }, [map, state])
  return state === 'away' && <p className={classes.away}>Улицы не загрузились, клубы на своих местах</p>
}

function ClubMarker({ map, club, onChoose }: OnMap & { club: PlacedClub } & Pick<ClubMapProps, 'onChoose'>) {
  const { id, name, latitude, longitude, primary_color: colour } = club
  // One element for the marker's lifetime: Leaflet shows it as the popup while the portal below
  // fills it, so `Link` still finds the router.
  const [popup] = useState(() => document.createElement('div'))
  // Calls the newest `onChoose` without being a dependency, so a new callback doesn't rebuild the
  // marker.
  const choose = useEffectEvent(() => onChoose(id))
  useEffect(() => {
    const marker = new Marker([latitude, longitude], { icon: createClubMarkerIcon(colour), title: name })
    marker
      .bindPopup(popup, { closeButton: false })
      .on('click', () => choose())
      .addTo(map)
    return () => void marker.remove()
  }, [map, popup, latitude, longitude, colour, name])
  return createPortal(
    <div className={classes.popup}>
      <Link to={`/club/${id}`}>{name}</Link>
      {club.address && <ClubAddress address={club.address} />}
      <span>{counted(club.members, PLAYERS)}</span>
      <span>{counted(club.tournaments, TOURNAMENTS)}</span>
    </div>,
    popup,
  )
}

function MapFlyToClub({ map, club }: OnMap & { club: PlacedClub | undefined }) {
  const animate = !useReducedMotion()
  // The effect depends on the two numbers rather than on the club, so a reloaded club in the same
  // place starts no new flight. Without a club the view stays where it is.
  const [latitude, longitude] = club ? placeOf(club) : []
  useEffect(() => {
    if (latitude === undefined || longitude === undefined) return
    map.flyTo([latitude, longitude], STREET_ZOOM, { duration: FLIGHT_S, animate })
  }, [map, latitude, longitude, animate])
  return null
}

/** Whoever looks for a club in another city is taken there. */
function KeepInView({ map, clubs }: OnMap & Pick<ClubMapProps, 'clubs'>) {
  const animate = !useReducedMotion()
  useEffect(() => {
    const places = clubs.map(placeOf)
    // One club in view is enough to stay. Only when all of them lie outside does the map move, and
    // `maxZoom` keeps a single club from being zoomed in past 14.
    if (!places.length || places.some((place) => map.getBounds().contains(place))) return
    map.flyToBounds(places, {
      maxZoom: STREET_ZOOM,
      padding: [EDGE_PX, EDGE_PX],
      duration: FLIGHT_S,
      animate,
    })
  }, [map, clubs, animate])
  return null
}
