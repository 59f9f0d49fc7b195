import ProfilePage from '@/profile/ProfilePage.tsx'

/** The player himself, as the platform shows him. */
export default function ProfileTab() {
  return <ProfilePage />
}
