import { type ImgHTMLAttributes, type ReactNode, useState } from 'react'

interface StorageImageProps extends ImgHTMLAttributes<HTMLImageElement> {
  alt: string
  /** Stands there while there is no picture, or when it can't be loaded. */
  fallback?: ReactNode
}

/** A picture that somebody has stored: its file may be gone, and then no broken frame remains. */
export function StorageImage({ src, alt, fallback = null, ...image }: StorageImageProps) {
  const [broken, setBroken] = useState<string>()
  if (!src || src === broken) return fallback
  return <img loading="lazy" {...image} src={src} alt={alt} onError={() => setBroken(src)} />
}
