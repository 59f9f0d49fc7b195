import { CreateClubForm } from './CreateClubForm.tsx'

/** What the platform offers a club, ending in the form that founds one. */
export const ClubOnboardingLanding = ({ onSuccess }: { onSuccess: () => void }) => (
  <CreateClubForm onSuccess={onSuccess} />
)
