import { useEffect } from 'react'
import { useLocation } from 'react-router'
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
      <a href="/">Return to Home</a>
    </main>
  )
}
