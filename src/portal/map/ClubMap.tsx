import 'leaflet/dist/leaflet.css'
import { useReducedMotion, useWindowEvent } from '@mantine/hooks'
import { type LatLngTuple, Util } from 'leaflet'
import { useEffect, useMemo, useState } from 'react'
import { AttributionControl, MapContainer, Marker, Popup, TileLayer, useMap } from 'react-leaflet'
import { Link } from 'react-router'
import { ClubAddress } from '@/club/ClubAddress.tsx'
import { MAP_TILES } from '@/core/site/settings.ts'
import { counted, PLAYERS, TOURNAMENTS } from '@/ui/format.ts'
import classes from './ClubMap.module.css'
import type { PlacedClub } from './map-clubs.ts'
import { createClubMarkerIcon } from './marker.ts'

const CITY_CENTRE: LatLngTuple = [55.7558, 37.6173]
const CITY_ZOOM = 12
const STREET_ZOOM = 14
const FLIGHT_S = 1.2
const EDGE_PX = 40

const SOURCE =
  '© <a href="https://www.openstreetmap.org/copyright" target="_blank" rel="noopener noreferrer">OpenStreetMap</a>'

interface ClubMapProps {
  clubs: readonly PlacedClub[]
  chosen: PlacedClub | undefined
  onChoose: (id: string) => void
}

const placeOf = ({ latitude, longitude }: PlacedClub): LatLngTuple => [latitude, longitude]

/** The clubs where they stand, also while the map beneath them can't be loaded. */
export default function ClubMap({ clubs, chosen, onChoose }: ClubMapProps) {
  const [first] = clubs
  return (
    <MapContainer
      className={classes.map}
      center={first ? placeOf(first) : CITY_CENTRE}
      zoom={CITY_ZOOM}
      zoomControl={false}
      attributionControl={false}
    >
      <Streets />
      {clubs.map((club) => (
        <ClubMarker key={club.id} club={club} onChoose={onChoose} />
      ))}
      <KeepInView clubs={clubs} />
      <MapFlyToClub club={chosen} />
    </MapContainer>
  )
}

/** Streets, where their server answers: one picture of the whole world tells. Otherwise it isn't asked for more. */
function Streets() {
  const [state, setState] = useState<'asked' | 'there' | 'away'>('asked')
  useWindowEvent('online', () => setState('asked'))
  useEffect(() => {
    if (state !== 'asked') return
    const world = new Image()
    world.onload = () => setState('there')
    world.onerror = () => setState('away')
    world.src = Util.template(MAP_TILES, { s: 'a', z: 0, x: 0, y: 0, r: '' })
  }, [state])
  if (state === 'away') return <p className={classes.away}>Улицы не загрузились, клубы на своих местах</p>
  if (state === 'asked') return null
  return (
    <>
      <AttributionControl prefix={false} />
      <TileLayer url={MAP_TILES} attribution={SOURCE} />
    </>
  )
}

function ClubMarker({ club, onChoose }: { club: PlacedClub } & Pick<ClubMapProps, 'onChoose'>) {
  const icon = useMemo(() => createClubMarkerIcon(club.primary_color), [club.primary_color])
  return (
    <Marker
      position={placeOf(club)}
      icon={icon}
      title={club.name}
      eventHandlers={{ click: () => onChoose(club.id) }}
    >
      <Popup closeButton={false}>
        <Link to={`/club/${club.id}`}>{club.name}</Link>
        {club.address && <ClubAddress address={club.address} />}
        <span>{counted(club.members, PLAYERS)}</span>
        <span>{counted(club.tournaments, TOURNAMENTS)}</span>
      </Popup>
    </Marker>
  )
}

function MapFlyToClub({ club }: { club: PlacedClub | undefined }) {
  const map = useMap()
  const animate = !useReducedMotion()
  const [latitude, longitude] = club ? placeOf(club) : []
  useEffect(() => {
    if (latitude === undefined || longitude === undefined) return
    map.flyTo([latitude, longitude], STREET_ZOOM, { duration: FLIGHT_S, animate })
  }, [map, latitude, longitude, animate])
  return null
}

/** Whoever looks for a club in another city is taken there. */
function KeepInView({ clubs }: Pick<ClubMapProps, 'clubs'>) {
  const map = useMap()
  const animate = !useReducedMotion()
  useEffect(() => {
    const places = clubs.map(placeOf)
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
