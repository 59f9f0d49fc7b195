/*
 * Shows a 404 page with a link home, and logs the missed path from an effect, so that it is logged
 * again when the path changes, not on each render.
 */
import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { getOwnAddress } from '@/core/site/own-address.ts'
import classes from './NotFoundPage.module.css'

export function NotFoundPage() {
  const { pathname } = useLocation()
  useEffect(() => {
    console.error('404 Error: User attempted to access non-existent route:', pathname)
  }, [pathname])
  return (
    <main className={classes.page}>
      <h1 className="display">404</h1>
      <p>Oops! Page not found</p>
      <a href={getOwnAddress('/')}>Return to Home</a>
    </main>
  )
}
