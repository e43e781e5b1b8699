/**
 * Returns a time zone where it is past ten in the morning. The platform's shops have opening hours, but tests run at any hour.
 */
export function daytimeZone(now = new Date()) {
  const east = ((10 - now.getUTCHours() + 36) % 24) - 12
  return `Etc/GMT${east > 0 ? '-' : '+'}${Math.abs(east)}`
}
