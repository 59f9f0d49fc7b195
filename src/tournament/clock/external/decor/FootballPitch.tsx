/*
 * Draws the pitch with its lines and lights, and over it a strip with the crowd and the
 * advertising boards.
 */
import { drawCrowd } from './crowd.ts'
import classes from './FootballPitch.module.css'

/**
 * Built once when the module loads. The crowd is the same each time, so there is nothing to
 * compute again per render.
 */
const CROWD = drawCrowd()
/**
 * Left edges from 10 to 1770 in steps of 160. Boards 140 wide leave gaps of 20, and the last ends
 * at 1910, inside the box of 1920.
 */
const BOARDS = Array.from({ length: 12 }, (_, index) => 10 + 160 * index)

/** The background of the light screen: a stadium in the evening. */
export const FootballPitch = () => (
  <>
    <div className={classes.pitch}>
      <svg className={classes.lines} viewBox="0 0 1920 1080" preserveAspectRatio="none" aria-hidden>
        <path d="M960 0V1080M0 270H250V810H0M1920 270H1670V810H1920" />
      </svg>
      <div className={classes.circle} />
      <StadiumLights />
    </div>
    <StadiumCrowd />
  </>
)

const StadiumLights = () => (
  <>
    <div className={classes.light} />
    <div className={classes.light} />
  </>
)

/**
 * SVG paints in document order, so nearer rows cover farther ones and the boards cover their feet.
 * The opacity can serve as key only while it differs from row to row.
 */
const StadiumCrowd = () => (
  <svg className={classes.crowd} viewBox="0 0 1920 120" preserveAspectRatio="none" aria-hidden>
    <rect y="82" width="1920" height="38" className={classes.stand} />
    {CROWD.map(({ opacity, bodies, arms, scarves }) => (
      <g key={opacity} className={classes.row} opacity={opacity}>
        <path d={bodies} className={classes.people} />
        <path d={arms} className={classes.arms} />
        <path d={scarves} className={classes.scarves} />
      </g>
    ))}
    {BOARDS.map((x, index) => (
      <rect
        key={x}
        x={x}
        y="100"
        width="140"
        height="20"
        className={index % 2 ? classes.blue : classes.gold}
      />
    ))}
  </svg>
)
