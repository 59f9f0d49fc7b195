import { Avatar, type AvatarProps } from '@mantine/core'
import { resolveImageUrl } from '@/core/files/images.ts'
import { useMissingPictures } from '@/core/files/use-missing-pictures.ts'
import { firstLetter } from '@/ui/text/first-letter.ts'
import { isColour } from '@/ui/theme/colour.ts'

interface ClubLogoProps extends Pick<AvatarProps, 'size' | 'radius' | 'variant' | 'children'> {
  club: { name: string; logo_url: string | null; primary_color?: string | null }
}

/** A club's logo or, while it has none, the first letter of its name in its colour. */
export function ClubLogo({ club, ...look }: ClubLogoProps) {
  const [missing, noteMissing] = useMissingPictures()
  const logo = resolveImageUrl(club.logo_url)
  return (
    <Avatar
      // It also stands in lines of text.
      component="span"
      src={missing.includes(logo) ? null : logo || null}
      imageProps={{ onError: () => noteMissing(logo) }}
      alt=""
      // Its letter can be read on every colour.
      variant="filled"
      color={isColour(club.primary_color) ? club.primary_color : '#666'}
      {...look}
    >
      {look.children ?? firstLetter(club.name)}
    </Avatar>
  )
}
