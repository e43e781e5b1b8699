/** Stars, four at most, and the last character: "**华". */
export const maskTrueName = (name: string) => '*'.repeat(Math.max(0, Math.min(4, name.length - 1))) + name.slice(-1)
