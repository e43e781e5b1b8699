/** The form in which times are sent: "2026-05-01 08:30:00", local time. */
export const formatTime = (time: number) => new Date(time).toLocaleString('sv-SE')
