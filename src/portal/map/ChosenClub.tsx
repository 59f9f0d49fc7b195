/*
 * Shows one club as a card in the club's own colour, with its facts, a link to its page and a link
 * for the route. It keeps no state: the parent decides which club is given and takes it away when
 * `onClose` is called.
 */
import { Button, CloseButton } from '@mantine/core'
import { ArrowRight, MapPin, Route, Trophy, Users } from 'lucide-react'
import { Link } from 'react-router'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { contactLink } from '@/club/contacts.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, PLAYERS, TOURNAMENTS } from '@/ui/text/format.ts'
import { AccentTheme } from '@/ui/theme/AccentTheme.tsx'
import classes from './ChosenClub.module.css'
import type { MapClub } from './map-clubs.ts'

interface ChosenClubProps {
  /**
   * Comes through `toMapClub`, so `primary_color` is a usable colour here and goes to the theme
   * unchecked. The address may still be missing.
   */
  club: MapClub
  onClose: () => void
}

/** The club that was pressed on the map or in the list, and the two ways there. */
export default function ChosenClub({ club, onClose }: ChosenClubProps) {
  // The route is asked for by address, or by the club's name when the address is null, so the
  // button is there either way; the line with the pin is left out instead. The club's page opens
  // in the same tab through the router, the route in a new one, where `noopener` keeps the opened
  // page from reaching back to this one.
  return (
    <AccentTheme color={club.primary_color}>
      <div className={classes.chosen}>
        <Card
          title={club.name}
          caption={club.city}
          leading={<ClubLogo club={club} size={48} />}
          actions={<CloseButton ml="auto" size={44} iconSize={20} aria-label="Закрыть" onClick={onClose} />}
          footer={
            <>
              <Button
                component={Link}
                to={`/club/${club.id}`}
                variant="light"
                rightSection={<ArrowRight size={18} aria-hidden />}
              >
                Перейти в клуб
              </Button>
              <Button
                component="a"
                href={contactLink('address', club.address ?? club.name)}
                target="_blank"
                rel="noopener noreferrer"
                variant="default"
                leftSection={<Route size={18} aria-hidden />}
              >
                Маршрут
              </Button>
            </>
          }
        >
          <div className={classes.facts}>
            {club.address && (
              <span>
                <MapPin size={16} aria-hidden /> {club.address}
              </span>
            )}
            <span>
              <Users size={16} aria-hidden /> {counted(club.members, PLAYERS)}
            </span>
            <span>
              <Trophy size={16} aria-hidden /> {counted(club.tournaments, TOURNAMENTS)}
            </span>
          </div>
        </Card>
      </div>
    </AccentTheme>
  )
}
