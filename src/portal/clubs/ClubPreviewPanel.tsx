/*
 * Slides a club's preview in from the right and offers a link to the club's page. Whether it is
 * open follows from the club alone, and closing is left to the parent through onClose. The last
 * club is remembered, so that the content doesn't vanish during the closing transition.
 */
import { Button, Drawer } from '@mantine/core'
import { ArrowRight } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import type { PublicClub } from '@/club/public-clubs.ts'
import { useLayer } from '@/ui/dialogs/use-layer.ts'
import { ClubPreview } from './ClubPreview.tsx'
import classes from './ClubPreviewPanel.module.css'

interface ClubPreviewPanelProps {
  /** Without one the panel is closed. */
  club: PublicClub | undefined
  onClose: () => void
}

/** Looks into a club beside the list that it was chosen from. */
export function ClubPreviewPanel({ club, onClose }: ClubPreviewPanelProps) {
  useLayer(Boolean(club), onClose)
  // The closing panel keeps its club while it slides away.
  const [last, setLast] = useState(club)
  // Setting state while rendering makes React render again at once with the new club. The
  // comparison ends that loop, and an undefined club leaves the last one in place.
  if (club && club !== last) setLast(club)
  // The key on the preview mounts it afresh for another club, so a member list that was lengthened
  // starts again at its first size.
  return (
    <Drawer.Root
      opened={Boolean(club)}
      onClose={onClose}
      position="right"
      size={480}
      transitionProps={{ duration: 350, timingFunction: 'cubic-bezier(0.2, 0.9, 0.25, 1.02)' }}
    >
      <Drawer.Overlay backgroundOpacity={0.7} blur={4} transitionProps={{ duration: 200 }} />
      <Drawer.Content aria-label={last?.name} classNames={{ content: classes.panel }}>
        <Drawer.CloseButton
          className={classes.close}
          size={44}
          iconSize={20}
          m={0}
          aria-label="Закрыть"
          data-autofocus
        />
        {last && (
          <>
            <Drawer.Body className={classes.body}>
              <ClubPreview key={last.id} club={last} />
            </Drawer.Body>
            <footer className={classes.footer}>
              <Button
                component={Link}
                to={`/club/${last.id}`}
                fullWidth
                rightSection={<ArrowRight size={18} aria-hidden />}
              >
                Перейти в клуб
              </Button>
            </footer>
          </>
        )}
      </Drawer.Content>
    </Drawer.Root>
  )
}
