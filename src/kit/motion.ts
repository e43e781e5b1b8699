/** Whether the person wants less motion: then nothing moves by itself, and what opens is there at once. */
export const wantsStill = () => !!window.matchMedia?.('(prefers-reduced-motion: reduce)').matches
