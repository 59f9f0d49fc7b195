import { OwnProfile } from '@/profile/OwnProfile.tsx'

/** The player himself, as the platform shows him. */
export default function ProfileTab() {
  return <OwnProfile />
}
