import { Check, X } from 'lucide-react'
import { Screenshots } from '../Screenshots.tsx'
import classes from './ClubAppSection.module.css'
import { LandingSection } from './LandingSection.tsx'
import { LANDING_APP_BENEFITS, LANDING_APP_SCREENSHOTS, LANDING_APP_WAYS } from './texts.ts'

/** The club's own app, which needs no shop to be installed from. */
export const ClubAppSection = () => (
  <LandingSection
    title="Мобильное приложение без App Store"
    tag="PWA"
    tone="live"
    delay={0.08}
    text={
      <>
        Telegram в России блокирует РКН, а магазины приложений требуют дорогой модерации.{' '}
        <strong>Веб-приложение — единственный надёжный канал</strong> для мобильного приложения клуба: оно
        ставится прямо из браузера и работает без VPN и без магазинов.
      </>
    }
  >
    <div className={classes.section}>
      <div className={classes.columns}>
        <ul className={classes.benefits}>
          {LANDING_APP_BENEFITS.map(({ icon: Icon, title, text }) => (
            <li key={title}>
              <Icon size={20} aria-hidden />
              <h3>{title}</h3>
              <p>{text}</p>
            </li>
          ))}
        </ul>
        <Screenshots set="app" pictures={LANDING_APP_SCREENSHOTS} hasPhones>
          <ul className={classes.ways}>
            {LANDING_APP_WAYS.map(({ text, isOpen }) => (
              <li key={text} data-open={isOpen || undefined}>
                {isOpen ? <Check size={16} aria-label="Да:" /> : <X size={16} aria-label="Нет:" />} {text}
              </li>
            ))}
          </ul>
        </Screenshots>
      </div>
    </div>
  </LandingSection>
)
