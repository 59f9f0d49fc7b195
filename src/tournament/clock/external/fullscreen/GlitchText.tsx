import classes from './GlitchText.module.css'

/** A title that is out of joint for the fifth part of a second, now and again. */
export const GlitchText = ({ text }: { text: string }) => (
  <div className={`display ${classes.text}`}>
    {text}
    {['red', 'blue', 'flash'].map((copy) => (
      <span key={copy} className={classes[copy]} aria-hidden>
        {text}
      </span>
    ))}
  </div>
)
