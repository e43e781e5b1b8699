/**
 * The clips that demo videos show. "npx tsx scripts/pictures/recordShortVideos.ts" makes them, "npm run pictures" their covers.
 */
export const shortVideoClips = [
  'cooking', 'lake', 'hiking', 'cat', 'beach', 'night', 'dancing', 'basketball', 'tea',
  'train', 'fireworks', 'balloons', 'aquarium', 'snow', 'garden', 'makeup', 'gadgets', 'cycling',
] as const // prettier-ignore

export type ShortVideoClip = (typeof shortVideoClips)[number]

export const clipFiles = (clip: ShortVideoClip) => ({
  videoUrl: `/static/demo/videos/live/${clip}.mp4`,
  posterUrl: `/static/demo/videos/live/${clip}.png`,
})
