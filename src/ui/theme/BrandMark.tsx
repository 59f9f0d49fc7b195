/** A spade that is a clock, on a tile of the accent. The words beside it name it. */
export const BrandMark = ({ size = 36 }: { size?: number }) => (
  <svg width={size} height={size} viewBox="0 0 24 24" style={{ flex: 'none' }} aria-hidden>
    <rect width="24" height="24" rx="6.4" fill="var(--accent)" />
    <path
      fill="var(--background)"
      d="M12 4.04C10.36 7.01 5.29 9.43 5.29 13.09c0 2.03 1.56 3.59 3.43 3.59 1.01 0 1.87-.39 2.5-1.09-.16 1.72-.78 3.04-1.87 4.06h5.3c-1.09-1.01-1.72-2.34-1.87-4.06.62.7 1.48 1.09 2.5 1.09 1.87 0 3.43-1.56 3.43-3.59 0-3.67-5.07-6.08-6.71-9.05Z"
    />
    <path
      d="M12 8.9v3.9l2.4 1.4"
      fill="none"
      stroke="var(--accent)"
      strokeWidth="1.2"
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </svg>
)
