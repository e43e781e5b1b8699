/**
 * How near a map shows the way to a shop, by the distance as the server writes it: "1.2km", "350m", or a bare number of
 * kilometres.
 */
export function routeZoom(distance: string | number | undefined): number {
  const text = String(distance ?? '')
  const amount = parseFloat(text.replace(/[^\d.]/g, ''))
  const km = /\d\s*(m|米)/i.test(text) ? amount / 1000 : amount
  const step = [0.5, 1, 2, 4, 8, 16].findIndex((most) => km <= most)
  return step < 0 ? 10 : 16 - step
}
