import { DivIcon } from './leaflet.ts'
import classes from './marker.module.css'

const SIZE = 32

/** A pin whose tip stands on the club. It is made of elements, so that nothing of a club is read as HTML. */
export function createClubMarkerIcon(colour: string) {
  const pin = document.createElement('div')
  pin.className = classes.pin ?? ''
  pin.style.backgroundColor = colour
  const sign = document.createElement('span')
  sign.textContent = '♠'
  pin.append(sign)
  return new DivIcon({
    html: pin,
    className: '',
    iconSize: [SIZE, SIZE],
    iconAnchor: [SIZE / 2, SIZE],
    popupAnchor: [0, -SIZE],
  })
}
