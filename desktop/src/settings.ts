export const APP_NAME = 'Tavrello Vovivudu'

/** Where the web application is served. */
export const PROD_URL = 'https://tavrello.ru'

/** The page of a project that is being worked on: `PORT=8080 npm run dev`. */
export const DEV_URL = 'http://localhost:8080'

/** The backend of the page in `PROD_URL`. */
export const BACKEND_URL = 'https://tavrello.ru'
