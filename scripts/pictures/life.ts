/*
 * Builds a table from file path to picture out of the catalogue's service kinds and demo shops.
 * For a kind, the menu is reduced to pairs of picture path and subject; those subjects feed the
 * service pictures, the cover and the windows of the shop fronts. Positions in these lists choose
 * the colours and the subjects, so reordering the catalogue changes the pictures. A subject is an
 * emoji name, or two joined by "+".
 */
import { coverPicture, demoShops, menuOf, serviceKinds } from '../../platform/domains/life/records/catalogue'
import { withLargeVersions, emoji, glyph, gradient, picture, SCREEN_WIDTH, text, type Picture, type Drawings } from './draw'

// Draws the services of the local platform's life-services shops, and the shop fronts.

const SIZE = 220

/**
 * Covers use these pairs too, with the second colour for the shelves.
 */
const rooms: [wall: string, floor: string][] = [
  ['#DDF1FF', '#A9D6F5'],
  ['#FFF0DA', '#F6CF97'],
  ['#E4F7E7', '#ACE0B5'],
  ['#FFE6E8', '#F7B6BE'],
  ['#EEE8FF', '#C9BBF4'],
  ['#E2F6F5', '#A5DAD7'],
]

/** A service: one large emoji and, after a "+", a small one beside it. */
function service(subject: string, index: number): Picture {
  const [wall, floor] = rooms[index % rooms.length]!
  // Without a "+" the second part is undefined, and the small circle with its emoji is left out.
  const [thing = '', beside] = subject.split('+')
  return picture(
    SIZE,
    SIZE,
    `<rect width="220" height="220" fill="${wall}"/><rect y="150" width="220" height="70" fill="${floor}"/><circle cx="${index % 2 ? 60 : 160}" cy="62" r="40" fill="#fff" opacity=".5"/>
    <ellipse cx="104" cy="182" rx="70" ry="9" opacity=".12"/>${emoji(thing, 32, 40, 144)}${beside ? `<circle cx="172" cy="166" r="36" fill="#fff" opacity=".92"/>${emoji(beside, 146, 140, 52)}` : ''}`,
  )
}

const awnings = ['#E4572E', '#2E86AB', '#3C9D5B', '#8E5BB5', '#D99A2B', '#C0446C', '#2F7F79', '#5B6EE1']

/** A shop front with the shop's name over the door and what it offers in the window. */
function front(name: string, subjects: string[], index: number): Picture {
  // Steps of three through eight colours give 0, 3, 6, 1, 4, 7, 2, 5, so neighbouring shops differ
  // and a colour returns after eight shops.
  const colour = awnings[(index * 3) % awnings.length]!
  // Five stripes of 40 units start at x 10 and end at 210, exactly the width of the sign above
  // them.
  const stripes = Array.from(
    { length: 5 },
    (_, at) => `<path d="M${10 + at * 40} 78h40v18a20 20 0 0 1-40 0Z" fill="${at % 2 ? '#fff' : colour}"/>`,
  ).join('')
  // The window shows the large emoji of the first two subjects and drops what follows a "+". The
  // name above is lettered at 180 divided by its length, at most 30: nine characters get size 20.
  const [first = '', second = ''] = subjects.map((subject) => subject.split('+')[0]!)
  return picture(
    SIZE,
    SIZE,
    `${gradient('s', '#F4F7FA', '#DCE5EC')}<rect width="220" height="220" fill="url(#s)"/><rect x="16" y="30" width="188" height="176" fill="#FFFDF8"/>
    <rect x="10" y="26" width="200" height="52" rx="6" fill="${colour}"/>${text(name, 110, 62, Math.min(30, Math.floor(180 / name.length)), '#fff')}${stripes}
    <rect x="28" y="122" width="112" height="72" rx="4" fill="#CFE7F5"/>${emoji(first, 32, 130, 56)}${emoji(second, 86, 142, 46)}<rect x="152" y="122" width="40" height="84" rx="3" fill="#8A6A50"/><circle cx="184" cy="166" r="3" fill="#F6D27A"/><rect y="204" width="220" height="16" fill="#B9C3CC"/>`,
  )
}

/** The picture above a shop's name: the tools of its trade on shelves. Its lower part lies behind the name. */
function cover(subjects: string[], index: number): Picture {
  const [wall, board] = rooms[index % rooms.length]!
  // Both halves of a subject count, and duplicates go. People and some other names are filtered
  // out; the names between ^( and )$ must match as a whole, so "cook" goes but "cooking" would
  // stay.
  const things = [...new Set(subjects.flatMap((subject) => subject.split('+')))].filter(
    (name) => !/person|man-|child|baby$|~|^(eye|foot|cook|house|dog-face)$/.test(name),
  )
  // The second row starts three things further on: with ten things the rows show 0 to 6 and 3 to
  // 9, and shorter lists wrap around. At least one thing must be left after filtering, because a
  // remainder by zero gives no valid index.
  const shelf = (row: number) =>
    Array.from({ length: 7 }, (_, at) => emoji(things[(at + row * 3) % things.length]!, 34 + at * 104, 96 + row * 128, 84)).join('') +
    `<rect x="16" y="${182 + row * 128}" width="748" height="12" rx="3" fill="${board}"/><rect x="16" y="${192 + row * 128}" width="748" height="5" opacity=".12"/>`
  return picture(
    SCREEN_WIDTH,
    440,
    `<rect width="780" height="440" fill="${wall}"/>${shelf(0)}${shelf(1)}<rect y="370" width="780" height="70" fill="${board}"/>`,
  )
}

/**
 * Entries that share a picture path become one: the Map keeps the place of the first and the
 * subject of the last.
 */
const subjectsOf = (kind: (typeof serviceKinds)[number]) => [...new Map(menuOf(kind).map((entry) => [entry.picture, entry.subject]))]

/**
 * Cuts off the first character, so catalogue paths must begin with a slash; the keys here are
 * relative to the public folder.
 */
const inPublic = (path: string) => path.slice(1)

/**
 * Service colours start at the kind's own position, so the first service of the third kind gets
 * the third room. If a path occurs twice, the later entry wins.
 */
export const lifeDrawings: Drawings = Object.fromEntries([
  // The entry for all services.
  [
    'static/demo/life/all.png',
    picture(
      SIZE,
      SIZE,
      `${gradient('a', '#5CC4FF', '#338EFF')}<rect width="220" height="220" fill="url(#a)"/>${glyph('squares-four-fill', 46, 46, 128, '#fff')}`,
    ),
  ],
  ...Object.entries(
    withLargeVersions(
      Object.fromEntries(
        serviceKinds.flatMap((kind, at) =>
          subjectsOf(kind).map(([path, subject], index) => [inPublic(path), service(subject, index + at)]),
        ),
      ),
    ),
  ),
  ...serviceKinds.map((kind, index) => [
    inPublic(coverPicture(kind)),
    cover(
      subjectsOf(kind).map(([, subject]) => subject),
      index,
    ),
  ]),
  ...demoShops.map(({ businessName, kind, variant, logoPic }, index) => {
    const subjects = subjectsOf(kind).map(([, subject]) => subject)
    // Each variant takes its own pair: variant 0 uses subjects 0 and 1, variant 1 uses 2 and 3.
    // The kind needs that many different pictures, or the front fails on an undefined subject.
    return [inPublic(logoPic), front(businessName, [subjects[variant * 2]!, subjects[variant * 2 + 1]!], index)]
  }),
])
