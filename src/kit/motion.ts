/** Whether the user prefers reduced motion: nothing moves by itself then, and whatever opens appears at once. */
export const prefersReducedMotion = () => !!window.matchMedia?.('(prefers-reduced-motion: reduce)').matches
