/*
 * Paints the room behind the table in two layers: CSS gradients on the outer element, and a photo
 * layer inside it that gets its picture and colours as CSS variables. Both look up the same preset
 * by glowStyleId.
 */
import { memo } from 'react'
import classes from './AmbientRoomBackground.module.css'
import { getRoomBackgroundPreset } from './rooms.ts'

/** The room in which the table stands. Nothing in it moves, so it is painted once. */
export const AmbientRoomBackground = memo(function AmbientRoomBackground({ glowStyleId }: RoomProps) {
  const { shades, lights } = getRoomBackgroundPreset(glowStyleId)
  // The first background listed is painted on top, so the lights must precede the shades.
  const background = [...lights, `linear-gradient(${shades.join(', ')})`].join(', ')
  return (
    <div className={classes.room} style={{ background }} aria-hidden>
      <RoomPhotoLayer glowStyleId={glowStyleId} />
    </div>
  )
})

interface RoomProps {
  glowStyleId: string
}

function RoomPhotoLayer({ glowStyleId }: RoomProps) {
  const { image, overlayColor, vignetteIntensity, glowColor } = getRoomBackgroundPreset(glowStyleId)
  const look = {
    '--picture': `url(/assets/rooms/${image}.jpg)`,
    '--overlay': overlayColor,
    '--vignette': vignetteIntensity,
    '--glow': glowColor,
  }
  return <div className={classes.photo} style={look as React.CSSProperties} />
}
