/** "title:description", one for each row of a description. */
export const toDetailTexts = (rows: readonly { title: string; description: string }[] | null | undefined) =>
  (rows ?? []).map(({ title = '', description = '' }) => `${title}:${description}`)
