/*
 * Draws the goods and shops of the takeout demo and collects the drawings by output path. Recipe
 * tables hold colours and emoji names; one function for each style turns a recipe and its position
 * in the table into a square picture. The position picks details such as the table top or the
 * random seed, so a recipe inserted in the middle can change the look of those after it. Shop
 * fronts and interiors are built from `demoShops` and `trades`, then scaled to the screen width
 * and merged with the dishes into `takeoutDrawings`.
 */
import type { ShopKind } from '../../platform/domains/takeout/records/categories'
import { demoShops, frontPicture, interiorPicture } from '../../platform/domains/takeout/records/shops'
import {
  withLargeVersions,
  emoji,
  gradient,
  seededRandom,
  picture,
  SCREEN_WIDTH,
  scaleToWidth,
  text,
  type Picture,
  type Drawings,
} from './draw'
import { diner, shopFront, shopInside } from './house'

// Draws what the takeout shops of the local platform sell. Toppings are emoji names, separated by spaces.

const SIZE = 300

const tables = ['#C98F5E', '#6B5646', '#D9CBB8', '#8A6A50', '#E2B46C', '#5B665C']

/**
 * A table top with four faint vertical joints. The index wraps around the six colours, so 7 gives
 * the second one. It fills the whole picture and therefore has to come first in the markup.
 */
const table = (index: number) =>
  `<rect width="300" height="300" fill="${tables[index % tables.length]}"/>${[60, 120, 180, 240].map((x) => `<path d="M${x} 0v300" stroke="#000" stroke-width="2" opacity=".07"/>`).join('')}`

/** Positions around the centre of a dish, for up to four toppings. */
const places: [x: number, y: number, size: number][] = [
  [150, 118, 96],
  [108, 176, 80],
  [190, 178, 80],
  [150, 206, 56],
]

/**
 * Splitting an empty string gives one empty name, which the filter removes, so a dish without
 * toppings yields no markup.
 */
const arrange = (toppings: string) =>
  toppings
    .split(' ')
    .filter(Boolean)
    .map((name, at) => {
      // A fifth topping would wrap around to the first place and cover what lies there.
      const [x, y, size] = places[at % places.length]!
      // The places are centres, so half the size is taken off to get the corner. The last argument
      // varies from topping to topping: 0, 37, 24 and 11 for the four places.
      return emoji(name, x - size / 2, y - size / 2, size, (at * 37) % 50)
    })
    .join('')

/** Wavy strands of noodles in the broth. */
const strands = (colour: string) =>
  Array.from({ length: 9 }, (_, at) => {
    // Nine strands, 14 apart, from y 92 to 204. Each starts at x 66 and makes four waves of 42,
    // ending at 234, and so stays within the bowl's opening.
    const y = 92 + at * 14
    return `<path d="M66 ${y}q21-16 42 0t42 0 42 0 42 0" fill="none" stroke="${colour}" stroke-width="7" stroke-linecap="round" opacity=".9"/>`
  }).join('')

/**
 * The seed decides where the grains lie, so bowls with different seeds don't show the same rice.
 */
const grains = (seed: number) => {
  const next = seededRandom(seed)
  return Array.from({ length: 110 }, () => {
    // A random direction and distance from the centre. The square root spreads the grains evenly
    // over the disc: a draw of 0.25 gives 44, half the radius of 88, and that inner circle is a
    // quarter of the area. Without it they would crowd in the middle.
    const [turn, way] = [next() * 6.28, Math.sqrt(next()) * 88]
    const [x, y] = [Math.round(150 + way * Math.cos(turn)), Math.round(150 + way * Math.sin(turn))]
    return `<ellipse cx="${x}" cy="${y}" rx="7" ry="3.4" fill="#E9E2D2" transform="rotate(${Math.round(next() * 180)} ${x} ${y})"/>`
  }).join('')
}

/** A bowl from above, with noodles, rice or soup. */
function bowl(content: 'noodles' | 'rice' | 'soup', colour: string, toppings: string, index: number): Picture {
  // A soup has no filling of its own and shows just the colour of its broth under the toppings.
  const filled = { noodles: strands('#F8DE9A'), rice: grains(index + 3), soup: '' }[content]
  const rim = ['#FFFFFF', '#2F3A4A', '#F6EFE2', '#B9412F'][index % 4]
  // The clip has radius 106, a little less than the inner shade of 110, so a dark ring remains
  // along the rim. The toppings come after the clipped group and aren't cut off by it.
  return picture(
    SIZE,
    SIZE,
    `${table(index)}<circle cx="154" cy="160" r="130" opacity=".18"/><circle cx="150" cy="150" r="128" fill="${rim}"/><circle cx="150" cy="150" r="110" fill="#000" opacity=".1"/>
    <clipPath id="c"><circle cx="150" cy="150" r="106"/></clipPath><g clip-path="url(#c)"><rect width="300" height="300" fill="${colour}"/>${filled}</g>${arrange(toppings)}`,
  )
}

/** A plate with small pieces in the given colours. */
function stirFry(colours: string, toppings: string, index: number): Picture {
  const next = seededRandom(index + 11)
  // Colours are separated by spaces, like toppings. The pieces take them in turn, so with four
  // colours each covers about a quarter of the 46 pieces, and naming a colour twice would double
  // its share.
  const tones = colours.split(' ')
  const bites = Array.from({ length: 46 }, (_, at) => {
    const [turn, way] = [next() * 6.28, Math.sqrt(next()) * 76]
    // The factor 0.86 flattens the heap: pieces reach 76 pixels to the sides but only about 65 up
    // and down.
    const [x, y] = [Math.round(150 + way * Math.cos(turn)), Math.round(150 + way * 0.86 * Math.sin(turn))]
    // Pieces are 26 to 42 wide and 12 to 20 high. The highlight below is 12 narrower than its
    // piece, so widths under 12 would make it negative.
    const [width, height] = [26 + Math.round(next() * 16), 12 + Math.round(next() * 8)]
    const turned = `transform="rotate(${Math.round(next() * 180)} ${x} ${y})"`
    // Each piece is a shadow 3 pixels lower, the body and a light streak. They share one group, so
    // a single rotation about the centre turns them together.
    return `<g ${turned}><rect x="${x - width / 2}" y="${y - height / 2 + 3}" width="${width}" height="${height}" rx="7" opacity=".2"/><rect x="${x - width / 2}" y="${y - height / 2}" width="${width}" height="${height}" rx="7" fill="${tones[at % tones.length]}"/><rect x="${x - width / 2 + 4}" y="${y - height / 2 + 2}" width="${width - 12}" height="3" rx="1.5" fill="#fff" opacity=".4"/></g>`
  }).join('')
  return picture(
    SIZE,
    SIZE,
    `${table(index + 2)}<circle cx="154" cy="160" r="130" opacity=".16"/><circle cx="150" cy="150" r="128" fill="#fff"/><circle cx="150" cy="150" r="100" fill="#F3EEE5"/>${bites}${arrange(toppings)}`,
  )
}

/** Three pieces of a food on a plate, with an ingredient beside them. */
function plate(food: string, beside: string, index: number): Picture {
  // The emoji overlap, and the ingredient is painted last so that it lies in front of the food. It
  // is smaller, 80 against 92, to keep the food the main thing.
  return picture(
    SIZE,
    SIZE,
    `${table(index + 3)}<circle cx="154" cy="160" r="130" opacity=".16"/><circle cx="150" cy="150" r="128" fill="#fff"/><circle cx="150" cy="150" r="100" fill="#F3EEE5"/>
    ${emoji(food, 104, 52, 92)}${emoji(food, 58, 118, 92, -12)}${emoji(food, 140, 122, 92, 12)}${emoji(beside, 196, 196, 80)}`,
  )
}

/** Fried rings on a plate. */
function rings(index: number): Picture {
  // Centres of the rings; this list hides the module's `places` inside the function. The middle
  // ring comes third, so the lower two are painted over it where they touch.
  const places = [
    [112, 112],
    [188, 110],
    [150, 150],
    [108, 190],
    [192, 192],
  ]
  // Each ring is three circles: a shadow 4 pixels lower, the dough, and a thinner dashed line near
  // its outer edge that suggests crumbs.
  const fried = places
    .map(
      ([x = 0, y = 0]) =>
        `<g fill="none" stroke-width="17"><circle cx="${x}" cy="${y + 4}" r="29" stroke="#000" opacity=".15"/><circle cx="${x}" cy="${y}" r="29" stroke="#D9923A"/><circle cx="${x}" cy="${y}" r="31" stroke="#EDB35C" stroke-width="7" stroke-dasharray="9 5"/></g>`,
    )
    .join('')
  return picture(
    SIZE,
    SIZE,
    `${table(index)}<circle cx="154" cy="160" r="130" opacity=".16"/><circle cx="150" cy="150" r="128" fill="#fff"/><circle cx="150" cy="150" r="100" fill="#F3EEE5"/>${fried}`,
  )
}

/** A drink in a clear cup; `extras` may hold pearls, ice and foam. */
function cup(drink: string, extras: string, fruit: string, index: number): Picture {
  // Background colours from light to strong, one of four pairs. The index wraps, so the fifth cup
  // has the colours of the first.
  const [light, strong] = [
    ['#FFF4E6', '#FFD9B0'],
    ['#EFF7F0', '#C6E6CE'],
    ['#F4F0FF', '#D9CCF7'],
    ['#FFF0F2', '#FFCBD4'],
  ][index % 4] as [string, string]
  // Pearls and ice draw from this one generator, pearls first. Swapping the two blocks would move
  // the pieces of a drink that has both.
  const next = seededRandom(index + 5)
  // Scatters `count` shapes between x 112 and 188, the width of the cup, and between the heights
  // `from` and `to`.
  const spots = (count: number, draw: (x: number, y: number) => string, from: number, to: number) =>
    Array.from({ length: count }, () => draw(Math.round(112 + next() * 76), Math.round(from + next() * (to - from)))).join('')
  // The words in `extras` are looked for as substrings, so their order doesn't matter and an empty
  // string gives a plain drink. Pearls lie at the bottom, between y 214 and 248.
  const pearls = extras.includes('pearls')
    ? spots(
        22,
        (x, y) => `<circle cx="${x}" cy="${y}" r="7" fill="#3A2118"/><circle cx="${x - 2}" cy="${y - 2}" r="2" fill="#fff" opacity=".5"/>`,
        214,
        248,
      )
    : ''
  // Ice floats in the upper half of the cup. Its tilt is computed from x and needs no further
  // random number: x 112 gives 784 % 60 = 4 degrees.
  const ice = extras.includes('ice')
    ? spots(
        6,
        (x, y) =>
          `<rect x="${x - 12}" y="${y - 12}" width="24" height="24" rx="5" fill="#fff" opacity=".45" transform="rotate(${(x * 7) % 60} ${x} ${y})"/>`,
        112,
        170,
      )
    : ''
  const foam = extras.includes('foam') ? '<path d="M93 84h114l-3 26q-18 14-38 2t-38 4-32-6Z" fill="#FFFDF7"/>' : ''
  // Ice, pearls and foam are clipped to the inside of the cup, whose walls slope inwards, so a
  // piece near the wall is cut off there. The straw comes before the cup and shows through it; the
  // lid and the fruit come after and lie on top.
  return picture(
    SIZE,
    SIZE,
    `${gradient('g', light, strong)}<rect width="300" height="300" fill="url(#g)"/><ellipse cx="150" cy="266" rx="78" ry="11" opacity=".14"/><path d="M168 22 152 82" stroke="#E8445A" stroke-width="11" stroke-linecap="round"/>
    <path d="M90 76h120l-17 176q-2 12-14 12h-58q-12 0-14-12Z" fill="#fff" opacity=".65"/><clipPath id="c"><path d="M94 84h112l-16 166q-1 8-9 8h-62q-8 0-9-8Z"/></clipPath><g clip-path="url(#c)"><rect y="84" width="300" height="190" fill="${drink}"/>${ice}${pearls}${foam}</g>
    <rect x="80" y="64" width="140" height="18" rx="9" fill="#fff"/><path d="M106 100l10 130" stroke="#fff" stroke-width="7" stroke-linecap="round" opacity=".4"/>${fruit ? emoji(fruit, 196, 190, 78) : ''}`,
  )
}

/** Skewers side by side on a grill tray. */
function skewers(bites: string, index: number): Picture {
  const names = bites.split(' ')
  const rows = [70, 130, 190].map((y, row) => {
    // Each skewer starts one bite later than the one above. With three names the first shows 0, 1,
    // 2, 0 and the second 1, 2, 0, 1, so equal bites don't form columns.
    const pieces = [0, 1, 2, 3].map((at) => emoji(names[(at + row) % names.length]!, 62 + at * 46, y - 22, 50)).join('')
    return `<path d="M28 ${y}h250" stroke="#D8B27A" stroke-width="6" stroke-linecap="round"/>${pieces}`
  })
  // The rows are centred on y 130 and the tray on 138; the translation by 8 brings them together.
  return picture(
    SIZE,
    SIZE,
    `${table(index + 1)}<rect x="16" y="30" width="268" height="216" rx="20" fill="#3B3A3C"/><rect x="26" y="40" width="248" height="196" rx="14" fill="#54514F"/><g transform="translate(0 8)">${rows.join('')}</g>`,
  )
}

/** A medicine box with the name printed on it. */
function medicineBox(name: string, form: string, colour: string, thing: string, index: number): Picture {
  // Shrinks long names to fit the front of the box. A Chinese character is about as wide as the
  // font size, so seven of them at 196 / 7 = 28 fill 196 of the 230 pixels. Names of up to five
  // characters keep the upper limit of 38.
  const size = Math.min(38, Math.floor(196 / name.length))
  // The index alternates between two designs: odd boxes have a broad coloured band at the top,
  // even ones a narrow one.
  return picture(
    SIZE,
    SIZE,
    `${gradient('g', '#F7FAFC', '#DCE8EF')}<rect width="300" height="300" fill="url(#g)"/><ellipse cx="152" cy="238" rx="126" ry="12" opacity=".12"/>
    <path d="M262 84 282 70v140l-20 22Z" fill="${colour}" opacity=".75"/><path d="M32 84 52 70h230l-20 14Z" fill="#fff"/><rect x="32" y="84" width="230" height="148" fill="#fff"/><rect x="32" y="84" width="230" height="${index % 2 ? 52 : 14}" fill="${colour}"/><rect x="32" y="212" width="230" height="20" fill="${colour}"/>
    ${text(name, 147, 174, size, '#25313C')}${text(form, 46, 202, 17, '#7A8794', { anchor: 'start', weight: 400 })}${emoji(thing, 212, 176, 44)}`,
  )
}

/**
 * Each key becomes a file name. The position matters too: `rice-beef` is at index 6, which gives
 * the first table colour, the third rim and grains from seed 9. Adding new bowls at the end leaves
 * the existing pictures as they are.
 */
const bowls: Record<string, [content: 'noodles' | 'rice' | 'soup', colour: string, toppings: string]> = {
  'noodles-greens': ['noodles', '#E8C078', 'leafy-green bacon'],
  'noodles-beef': ['noodles', '#B5632C', 'cut-of-meat leafy-green hot-pepper'],
  'noodles-egg': ['noodles', '#E2A24C', 'cooking tomato leafy-green'],
  'noodles-shrimp': ['noodles', '#D98B4A', 'shrimp leafy-green'],
  'noodles-spicy': ['noodles', '#C23A22', 'hot-pepper peanuts leafy-green'],
  'noodles-ramen': ['noodles', '#F0D9A8', 'fish-cake-with-swirl egg bacon'],
  'rice-beef': ['rice', '#FBF8F0', 'cut-of-meat tomato broccoli'],
  'rice-chicken': ['rice', '#FBF8F0', 'poultry-leg broccoli carrot'],
  'rice-pork': ['rice', '#FBF8F0', 'bacon leafy-green egg'],
  'rice-fried': ['rice', '#F4D88C', 'shrimp ear-of-corn carrot'],
  'rice-eel': ['rice', '#FBF8F0', 'fish~190 leafy-green'],
  'rice-egg': ['rice', '#F9E9B8', 'cooking onion'],
  'soup-wonton': ['soup', '#F1DFB6', 'dumpling dumpling~10 leafy-green'],
  'soup-hot': ['soup', '#BF3222', 'hot-pepper brown-mushroom leafy-green shrimp'],
  'soup-clear': ['soup', '#F3E7C4', 'brown-mushroom ear-of-corn carrot'],
  eggs: ['soup', '#8A5A36', 'egg egg~10 egg~20'],
  'soup-porridge': ['soup', '#FBF6E8', 'egg leafy-green'],
  'soup-bean': ['soup', '#7A3B33', 'dango chestnut'],
  'soup-milk': ['soup', '#FFF8EA', 'mango strawberry'],
  'soup-fish': ['soup', '#F6E7A2', 'fish~190 hot-pepper'],
  'noodles-scallion': ['noodles', '#9A5B2B', 'leafy-green~20 peanuts'],
  'noodles-mince': ['noodles', '#A8431F', 'cucumber peanuts hot-pepper'],
  'noodles-miso': ['noodles', '#D9A35C', 'ear-of-corn egg leafy-green'],
  'rice-tomato-beef': ['rice', '#F6D3C0', 'tomato cut-of-meat tomato'],
  'rice-prawn': ['rice', '#F4D88C', 'shrimp egg shrimp'],
  'rice-salmon': ['rice', '#EFE3D2', 'sushi cucumber carrot lemon'],
  'rice-avocado': ['rice', '#F1F0DF', 'avocado tomato ear-of-corn'],
  'soup-prawn-wonton': ['soup', '#F1DFB6', 'dumpling shrimp dumpling~10'],
  'soup-corn': ['soup', '#F0D9A0', 'ear-of-corn meat-on-bone carrot'],
  'soup-seaweed': ['soup', '#E9E3C2', 'egg leafy-green~60'],
  'soup-fish-broth': ['soup', '#F3D98F', 'fish~190 egg carrot'],
  'soup-hot-beef': ['soup', '#B5301F', 'cut-of-meat brown-mushroom leafy-green'],
  'soup-hot-tomato': ['soup', '#D95B3A', 'tomato brown-mushroom ear-of-corn'],
  'soup-pumpkin': ['soup', '#F2B84B', 'roasted-sweet-potato chestnut'],
  'soup-tomato-egg': ['soup', '#F2B07A', 'tomato egg leafy-green'],
}

/**
 * The first string holds the colours of the pieces and the second the toppings, which may be
 * empty. A colour list must not be empty, since the pieces would then have an empty fill.
 */
const fries: Record<string, [colours: string, toppings: string]> = {
  'fry-beef': ['#7A3E22 #8F4B2A #5E9A3C #C23A22', 'hot-pepper'],
  'fry-pork': ['#B5602F #D68B4E #5E9A3C #E0B060', ''],
  'fry-chicken': ['#D9913F #E9B35E #C23A22 #F1D08A', 'peanuts'],
  'fry-ribs': ['#9C3F1D #B5522A #C96A35', 'meat-on-bone'],
  'fry-seafood': ['#F29A76 #F7C0A2 #6BA84A #EFE3C8', 'shrimp'],
  'fry-greens': ['#5DA03C #7DBB55 #A5D27A #F0E7C8', ''],
  'fry-cucumber': ['#8CC36A #B5DB92 #5DA03C', 'cucumber'],
  'fry-beans': ['#7DBB55 #5DA03C #A5D27A', 'pea-pod'],
  'fry-potato': ['#E9C765 #F2D98A #C23A22 #6BA84A', ''],
  'fry-aubergine': ['#5B3A6E #7A4E83 #B5522A #6BA84A', ''],
  'fry-tofu': ['#F3E3BC #EAD29C #C23A22 #6BA84A', ''],
  'fry-crayfish': ['#C22D1A #DB4A2A #A32414', 'lobster'],
  'fry-crayfish-garlic': ['#DB6A3A #F3E3BC #E9B35E', 'lobster garlic'],
  'fry-crayfish-hot': ['#A32414 #C22D1A #5E1E12', 'lobster hot-pepper'],
  'fry-prawns': ['#F08A5D #F7B08A #6BA84A', 'shrimp shrimp~20'],
  'fry-clams': ['#E3D3B8 #C9B08A #6BA84A #F5EBDC', 'oyster onion'],
  'fry-lamb': ['#9A5A3C #B06E4A #E9DCC8 #5E9A3C', 'onion'],
  'fry-loin': ['#E0A878 #EBC09A #C23A22 #5E9A3C', 'bell-pepper'],
  'fry-chitterlings': ['#C9855E #D99F78 #5E9A3C', 'garlic hot-pepper'],
  'fry-bacon': ['#8E2F22 #E8B9A0 #7DBB55', 'bacon'],
  'fry-duck': ['#7A4326 #94562F #C98A4E', 'poultry-leg'],
  'fry-wings': ['#C9702E #DB8A42 #B5522A', 'poultry-leg poultry-leg~10'],
  'fry-frog': ['#E8D2B0 #F0E0C6 #7DBB55 #C23A22', 'garlic'],
  'fry-liver': ['#5A2A28 #6E3532 #7DBB55', 'hot-pepper'],
  'fry-squid': ['#F3D9D6 #E9B9B5 #6BA84A', 'squid'],
  'fry-fish': ['#FAF4EA #F1E6D4 #C23A22 #6BA84A', 'lemon'],
  'fry-razor-clams': ['#C9B27A #E9DDB8 #F5EBDC #6BA84A', 'oyster'],
  'fry-snails': ['#3F3A30 #5A5140 #C23A22', 'snail'],
  'fry-hairtail': ['#B9B39E #D3CCB2 #C9913F', 'fish~190'],
  'fry-cauliflower': ['#F7F1DE #EFE5C8 #7DBB55 #C23A22', ''],
  'fry-lotus': ['#F4E6DC #EAD3C4 #6BA84A', ''],
  'fry-celtuce': ['#B9DB7A #CFE79A #8CC36A', ''],
  'fry-mushroom': ['#E9D8B8 #D9C098 #6BA84A', 'brown-mushroom'],
  'fry-fungus': ['#2E2A2C #453D40 #5B5054 #C23A22', ''],
  'fry-baby-cabbage': ['#F3EFC2 #E6EBA8 #C9DD8A', ''],
  'fry-tofu-skin': ['#F6E9B8 #EBD592 #6BA84A', ''],
  'fry-bamboo': ['#F3E2A2 #EBD488 #B9772E', ''],
}

/**
 * `extras` understands pearls, ice and foam; other words have no effect. An empty fruit leaves the
 * place beside the cup free.
 */
const cups: Record<string, [drink: string, extras: string, fruit: string]> = {
  'cup-pearl': ['#C99A6B', 'pearls', ''],
  'cup-cheese': ['#B87B3C', 'foam ice', 'teacup-without-handle'],
  'cup-grape': ['#8C5BB0', 'foam ice', 'grapes'],
  'cup-mango': ['#F7B733', 'foam', 'mango'],
  'cup-lemon': ['#F3D36B', 'ice', 'lemon'],
  'cup-strawberry': ['#F58CA0', 'foam', 'strawberry'],
  'cup-matcha': ['#8DB255', 'foam pearls', ''],
  'cup-coffee': ['#6B4229', 'ice', ''],
  'cup-latte': ['#C69A72', 'foam', 'hot-beverage'],
  'cup-peach': ['#F9B08A', 'ice', 'peach'],
  'cup-coconut': ['#F4F1E8', 'ice', 'coconut'],
  'cup-plum': ['#7B2D3A', 'ice', ''],
  'cup-coconut-latte': ['#D8BC9A', 'foam ice', 'coconut'],
  'cup-soy': ['#F6EBD0', '', ''],
}

/**
 * Bites in the order in which they are threaded. A name given twice appears more often, as the
 * meat in `skewers-beef` does.
 */
const grills: Record<string, string> = {
  'skewers-meat': 'cut-of-meat onion meat-on-bone',
  'skewers-chicken': 'poultry-leg bell-pepper',
  'skewers-sea': 'shrimp squid',
  'skewers-greens': 'brown-mushroom ear-of-corn bell-pepper eggplant',
  'skewers-beef': 'cut-of-meat bell-pepper cut-of-meat',
  'skewers-squid': 'squid lemon',
}

/**
 * The first emoji is drawn three times and the second once. A suffix such as `~20` is part of the
 * name and goes to `emoji` unchanged.
 */
const plates: Record<string, [food: string, beside: string]> = {
  'plate-dumplings-cabbage': ['dumpling', 'leafy-green'],
  'plate-dumplings-egg': ['dumpling~20', 'egg'],
  'plate-dumplings-prawn': ['dumpling', 'shrimp'],
  'plate-buns-crab': ['dumpling~10', 'crab'],
  'plate-buns-fried': ['dumpling~350', 'hot-pepper'],
  'plate-burger-cheese': ['hamburger', 'cheese-wedge'],
  'plate-burger-fish': ['hamburger~15', 'fish'],
  'plate-wings': ['poultry-leg', 'hot-pepper'],
  'plate-pizza-bacon': ['pizza', 'bacon'],
  'plate-pizza-seafood': ['pizza', 'shrimp'],
  'plate-pasta-bacon': ['spaghetti', 'bacon'],
  'plate-sushi': ['sushi', 'rice-ball'],
}

/** The goods in the shops' windows and on their walls, and the colour of their signs. */
const trades: Record<ShopKind, [goods: string, colour: string]> = {
  noodles: ['steaming-bowl dumpling green-salad', '#C8503C'],
  rice: ['cooked-rice curry-rice bento-box', '#B5713C'],
  hangzhou: ['pot-of-food fish cooked-rice', '#2F7F79'],
  stall: ['shallow-pan-of-food fried-shrimp beer-mug', '#A3342B'],
  dumplings: ['dumpling steaming-bowl dumpling', '#C98A2B'],
  malatang: ['pot-of-food leafy-green hot-pepper', '#B93A2E'],
  barbecue: ['meat-on-bone poultry-leg beer-mug', '#3F3A37'],
  crayfish: ['lobster shrimp beer-mug', '#C0392B'],
  burgers: ['hamburger french-fries hot-dog', '#D99A2B'],
  pizza: ['pizza spaghetti green-salad', '#3C7A4B'],
  sushi: ['sushi bento-box rice-ball', '#2F3A4A'],
  light: ['green-salad avocado sandwich', '#6FA85A'],
  breakfast: ['pancakes steaming-bowl glass-of-milk', '#C98A5E'],
  milkTea: ['bubble-tea shaved-ice bubble-tea', '#E58FA0'],
  coffee: ['hot-beverage croissant doughnut', '#6B4229'],
  bakery: ['birthday-cake croissant baguette-bread', '#B5713C'],
  fruit: ['red-apple grapes watermelon', '#6FA85A'],
  fresh: ['broccoli carrot fish', '#2E8B57'],
  supermarket: ['bread canned-food cup-with-straw', '#3F7FB5'],
  liquor: ['wine-glass beer-mug bottle-with-popping-cork', '#7B2D3A'],
  pharmacy: ['pill lotion-bottle adhesive-bandage', '#1F8A70'],
}
/** Shops without seats for guests. */
const withShelves: ShopKind[] = ['bakery', 'fruit', 'fresh', 'supermarket', 'liquor', 'pharmacy']

/**
 * Each line: the key of the picture, the name on the box, its contents, its colour, and an emoji for the form of the medicine.
 */
const medicines = `
ibuprofen 布洛芬缓释胶囊 24粒 #E4572E pill
amoxicillin 阿莫西林胶囊 36粒 #2E86AB pill
cold 感冒灵颗粒 9袋 #3C9D5B hot-beverage
lianhua 清瘟胶囊 48粒 #C0392B pill
cough 川贝枇杷膏 150ml #B9770E honey-pot
loratadine 氯雷他定片 12片 #5B6EE1 pill
montmorillonite 蒙脱石散 10袋 #D98880 glass-of-milk
omeprazole 奥美拉唑肠溶胶囊 28粒 #7D3C98 pill
metformin 二甲双胍片 60片 #117A65 pill
amlodipine 氨氯地平片 28片 #B03A2E anatomical-heart
losartan 氯沙坦钾片 14片 #1F618D anatomical-heart
atorvastatin 阿托伐他汀钙片 14片 #CA6F1E pill
cefuroxime 头孢呋辛酯片 12片 #2874A6 pill
band 防水创可贴 50片 #E59866 adhesive-bandage
iodine 碘伏消毒液 100ml #6E2C00 lotion-bottle
mask 医用外科口罩 50只 #3498DB ph:face-mask~205
thermometer 电子体温计 1支 #16A085 thermometer
vitamin 维生素C片 100片 #F39C12 tangerine
calcium 碳酸钙D3片 60片 #5DADE2 bone
eyedrops 玻璃酸钠滴眼液 5ml #48C9B0 eye
plaster 云香膏贴 8贴 #A04000 adhesive-bandage
probiotic 益生菌粉 20袋 #EC7063 microbe
test 血糖试纸 50片 #C0392B drop-of-blood
ointment 莫匹罗星软膏 10g #45B39D lotion-bottle~120
`
  .trim()
  .split('\n')
  .map((line) => line.split(' ') as [string, string, string, string, string])

/**
 * Without a leading slash, unlike the addresses in the records. The dishes and medicines share
 * this folder, so a key must be unique across all the tables; otherwise the later drawing replaces
 * the earlier one.
 */
const place = (key: string) => `static/demo/takeout/${key}.png`

/**
 * Recipes are spread into the parameters, so the order of their fields must match the function's.
 * For a medicine the key is taken off and the other four fields follow as name, form, colour and
 * emoji. Its line is split at single spaces, so no field can contain one.
 */
const dishes = withLargeVersions(
  Object.fromEntries([
    ...Object.entries(bowls).map(([key, recipe], index) => [place(key), bowl(...recipe, index)]),
    ...Object.entries(fries).map(([key, recipe], index) => [place(key), stirFry(...recipe, index)]),
    ...Object.entries(cups).map(([key, recipe], index) => [place(key), cup(...recipe, index)]),
    ...Object.entries(grills).map(([key, bites], index) => [place(key), skewers(bites, index)]),
    ...Object.entries(plates).map(([key, recipe], index) => [place(key), plate(...recipe, index)]),
    [place('plate-onion-rings'), rings(4)],
    ...medicines.map(([key, ...box], index) => [place(key), medicineBox(...box, index)]),
  ]),
)

/**
 * A front for each shop, with its own name on the sign, but one interior for each kind, shared by
 * the shops of that kind. Kinds in `withShelves` get shelves, the others a room for guests. The
 * goods and the sign colour come from `trades` in both cases.
 */
const photos: [path: string, drawing: Picture][] = [
  ...demoShops.map(({ id, kind, businessName }, index): [string, Picture] => [
    frontPicture(id),
    shopFront([businessName, ...trades[kind]], index % 8),
  ]),
  ...(Object.keys(trades) as ShopKind[]).map((kind, index): [string, Picture] => [
    interiorPicture(kind),
    (withShelves.includes(kind) ? shopInside : diner)(['欢迎光临', ...trades[kind]], index),
  ]),
]

/**
 * `slice(1)` drops the first character, the slash of an address, so that these keys have the same
 * form as those from `place`. Only the photos are scaled here.
 */
export const takeoutDrawings: Drawings = {
  ...dishes,
  ...Object.fromEntries(photos.map(([path, drawing]) => [path.slice(1), scaleToWidth(drawing, SCREEN_WIDTH)])),
}
