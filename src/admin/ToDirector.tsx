import { Navigate } from 'react-router'

/** Tournaments are run on a page of their own. */
export default function ToDirector() {
  return <Navigate to="/vovivudu" replace />
}
