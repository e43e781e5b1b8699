/** Distributes cards of different heights over two columns. */

/** Approximate width of a text in Chinese characters: Latin letters and digits count half. */
export const widthOf = (text = '') => text.length - text.replace(/[^ -~]/g, '').length / 2

/** Adds each card to the shorter column, so that cards keep their place when more arrive. */
export function splitIntoColumns<Card>(cards: readonly Card[], heightOf: (card: Card) => number): [left: Card[], right: Card[]] {
  const columns: [Card[], Card[]] = [[], []]
  const heights = [0, 0]
  for (const card of cards) {
    const columnIndex = heights[0]! <= heights[1]! ? 0 : 1
    columns[columnIndex].push(card)
    heights[columnIndex]! += heightOf(card)
  }
  return columns
}
