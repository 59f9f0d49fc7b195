import type { SVGProps } from 'react'

const PATCHES = [0, 72, 144, 216, 288]

/** A ball of so many units, for drawings and as a drawing of its own. */
export const Football = ({ size, ...place }: { size: number | string } & SVGProps<SVGSVGElement>) => (
  <svg viewBox="-12 -12 24 24" width={size} height={size} aria-hidden {...place}>
    <circle r="11.5" fill="white" stroke="hsl(0 0% 20%)" strokeWidth="0.8" />
    <path d="M0-4.4 4.2-1.4 2.6 3.6H-2.6L-4.2-1.4Z" fill="hsl(0 0% 14%)" />
    {PATCHES.map((angle) => (
      <g key={angle} transform={`rotate(${angle})`}>
        <path d="M-3.6-10.9Q0-12 3.6-10.9L2.2-8H-2.2Z" fill="hsl(0 0% 14%)" />
        <path d="M0-4.4V-8" stroke="hsl(0 0% 35%)" strokeWidth="0.7" />
      </g>
    ))}
  </svg>
)
