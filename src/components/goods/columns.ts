/** Cards of different heights in two columns. */

/** The room of a text in characters: Latin letters and digits take half of it. */
export const widthOf = (text = '') => text.length - text.replace(/[^ -~]/g, '').length / 2

/** Each card goes below the shorter column, so cards keep their place when more arrive. */
export function dealIntoColumns<Card>(cards: readonly Card[], heightOf: (card: Card) => number): [left: Card[], right: Card[]] {
  const columns: [Card[], Card[]] = [[], []]
  const heights = [0, 0]
  for (const card of cards) {
    const place = heights[0]! <= heights[1]! ? 0 : 1
    columns[place].push(card)
    heights[place]! += heightOf(card)
  }
  return columns
}
