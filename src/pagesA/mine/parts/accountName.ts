/** Replaces all characters but the last with stars, four at most: "**华". */
export const maskTrueName = (name: string) => '*'.repeat(Math.max(0, Math.min(4, name.length - 1))) + name.slice(-1)
