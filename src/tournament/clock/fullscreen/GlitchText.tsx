import classes from './GlitchText.module.css'

/** A title that is distorted for a fifth of a second now and then. */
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
