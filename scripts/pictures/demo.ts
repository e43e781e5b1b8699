/*
 * Builds a map from picture paths below static/demo/ to drawings made of SVG markup.
 * Space-separated lists of names are split, and each name goes with its position to a scene
 * function, which uses the position to choose backdrop, colours and layout. The lists therefore
 * also act as numbering: inserting or moving a name gives other names new file numbers and new
 * backdrops. Everything is drawn while the module loads, so the lists and constants must be
 * defined above the exported map at the end.
 */
import { goodsColours, mainColourIndex, type GoodsCategory } from '../../platform/demoPictures'
import { withLargeVersions, emoji, glyph, gradient, seededRandom, picture, text, type Picture, type Drawings } from './draw'

// Draws the pictures of the local platform's records. "~90" after a thing's name shifts its hue by 90 degrees.

const GOODS: Record<string, string> = {
  phones:
    'mobile-phone mobile-phone~150 mobile-phone-with-arrow headphone headphone~200 camera camera-with-flash video-camera battery video-game joystick electric-plug studio-microphone movie-camera radio watch~60',
  computers:
    'laptop desktop-computer keyboard computer-mouse printer trackball fax-machine optical-disk computer-disk file-cabinet briefcase card-index-dividers ph:hard-drives~215 laptop~90 ph:webcam~280 satellite-antenna',
  appliances:
    'television ph:washing-machine~205 ph:fan~190 ph:hair-dryer~340 ph:oven~20 light-bulb flashlight telephone film-projector ph:lamp~45 ph:speaker-hifi~260 television~120 radio~120 teapot~200 ph:thermometer-simple~0 robot~90',
  women:
    'dress womans-clothes kimono coat dress~140 one-piece-swimsuit jeans scarf womans-hat womans-clothes~200 sari gloves bikini dress~250 coat~180 womans-clothes~90',
  men: 't-shirt necktie coat~40 jeans shorts running-shirt billed-cap coat~220 t-shirt~130 lab-coat top-hat socks gloves~160 t-shirt~220 running-shirt~220 necktie~140',
  shoes:
    'running-shoe high-heeled-shoe mans-shoe womans-boot womans-sandal thong-sandal hiking-boot flat-shoe ballet-shoes roller-skate running-shoe~140 high-heeled-shoe~220 womans-boot~60 running-shoe~240 flat-shoe~120 thong-sandal~180',
  bags: 'handbag purse clutch-bag backpack luggage briefcase shopping-bags handbag~120 purse~200 backpack~160 clutch-bag~90 luggage~150 handbag~230 purse~300 backpack~260 luggage~250',
  beauty:
    'lipstick nail-polish lotion-bottle mirror hair-pick lipstick~300 hibiscus lotion-bottle~120 soap rose lipstick~40 mirror~160 lotus lotion-bottle~250 ribbon bubbles~120',
  care: 'toothbrush soap sponge razor roll-of-paper lotion-bottle~190 broom bucket plunger bubbles toothbrush~150 ph:spray-bottle~190 ph:towel~330 ph:hand-soap~160 sponge~220 bathtub',
  snacks:
    'cookie chocolate-bar candy doughnut popcorn lollipop rice-cracker pretzel peanuts moon-cake cupcake fortune-cookie canned-food croissant honey-pot chestnut',
  drinks:
    'wine-glass beer-mug bottle-with-popping-cork sake beverage-box teapot teacup-without-handle hot-beverage cup-with-straw bubble-tea glass-of-milk cocktail-glass tropical-drink tumbler-glass mate clinking-beer-mugs',
  fresh:
    'strawberry grapes watermelon peach cherries mango pineapple kiwi-fruit tangerine red-apple blueberries banana shrimp crab cut-of-meat broccoli',
  kids: 'teddy-bear baby-bottle yo-yo kite nesting-dolls puzzle-piece balloon rocket robot game-die crayon locomotive ph:baby-carriage~330 ph:lego~45 water-pistol magic-wand',
  home: 'bed couch-and-lamp chair potted-plant candle framed-picture window basket bouquet thread umbrella chair~120 ph:lamp-pendant~45 ph:rug~340 yarn mirror',
  kitchen:
    'cooking pot-of-food kitchen-knife fork-and-knife-with-plate chopsticks spoon bowl-with-spoon jar salt teapot~90 amphora ph:cooking-pot~15 fork-and-knife tumbler-glass~60 jar~140 hot-beverage~180',
  sports:
    'basketball soccer-ball tennis badminton ping-pong volleyball boxing-glove skateboard bicycle tent fishing-pole diving-mask skis goggles kick-scooter bowling',
  jewels:
    'ring gem-stone watch crown prayer-beads stopwatch mantelpiece-clock ring~200 gem-stone~140 watch~180 nazar-amulet ring~90 gem-stone~250 watch~280 crown~320 sunglasses',
  books:
    'books notebook pencil fountain-pen crayon~60 paintbrush artist-palette triangular-ruler scissors open-book globe-showing-asia-australia abacus notebook-with-decorative-cover green-book pen microscope',
  pets: 'bone dog-face cat-face hamster canned-food~120 parrot rabbit-face yarn~200 tropical-fish turtle poodle paw-prints bone~180 cat basket~60 bowl-with-spoon~60',
  cars: 'wheel fuel-pump oil-drum wrench toolbox battery~120 seat hammer-and-wrench rescue-workers-helmet nut-and-bolt ph:steering-wheel~0 ph:car-battery~210 key ph:headlights~45 ph:engine~20 wheel~60',
}

/**
 * Each row runs from light through middle to strong, and the scene functions rely on that order.
 * The number of rows matters too: steps of 3 and 5 reach every row because neither shares a factor
 * with 8. With nine rows, a step of 3 would circle among three of them.
 */
const SHADES: [string, string, string][] = [
  ['#FFF3F5', '#FFD9E0', '#FF9DB0'],
  ['#EEF5FF', '#D2E4FF', '#8DB8FF'],
  ['#FFF8EA', '#FFE7BC', '#FFC766'],
  ['#EFFBF2', '#CFF1DA', '#86D9A3'],
  ['#F6F1FF', '#E2D6FF', '#B59CFA'],
  ['#FFF2EA', '#FFDCC8', '#FFAF85'],
  ['#EBFAFB', '#C8EEF1', '#7ED0D8'],
  ['#F5F5F7', '#E3E4EA', '#B4B8C6'],
]

/** A product photo. Six settings in eight colours make neighbouring goods look different. */
function studio(thing: string, index: number): Picture {
  // A step of 3 visits all eight shades before repeating: indexes 0 to 7 give rows 0, 3, 6, 1, 4,
  // 7, 2, 5. The division moves the cycle on by one after eight pictures, so index 8 gets (24 + 1)
  // % 8 = 1 instead of row 0 again.
  const [light, middle, strong] = SHADES[(index * 3 + Math.floor(index / 8)) % SHADES.length]!
  // The name given to gradient has to match the one in url(#w), or the wall loses its fill.
  const wall = `${gradient('w', light, middle)}<rect width="400" height="400" fill="url(#w)"/>`
  // Two stacked ellipses imitate a soft edge without a blur filter: the inner one is 0.72 times as
  // wide, so the middle darkens where both overlap. Each setting passes the height at which its
  // thing touches the ground.
  const shadow = (y: number, width = 92) =>
    `<ellipse cx="200" cy="${y}" rx="${width}" ry="11" fill="#3A2A33" opacity=".1"/><ellipse cx="200" cy="${y}" rx="${width * 0.72}" ry="7" fill="#3A2A33" opacity=".14"/>`
  // The settings are functions so that just the chosen one is drawn. They are laid out on a 400 by
  // 400 grid, and the shadow comes before the thing so that it lies beneath. In the first, the
  // thing starts at 88 and is 212 high, ending at 300, right at the shadow's 302. When you resize
  // a thing, move its shadow along with it.
  const settings = [
    () =>
      `${wall}<path d="M74 300v26c0 50 252 50 252 0v-26Z" fill="${strong}" opacity=".75"/><ellipse cx="200" cy="300" rx="126" ry="32" fill="#fff"/>${shadow(302)}${emoji(thing, 94, 88, 212)}`,
    () =>
      `${wall}<circle cx="200" cy="190" r="142" fill="${strong}" opacity=".45"/><circle cx="200" cy="190" r="112" fill="#fff" opacity=".55"/>${shadow(326, 104)}${emoji(thing, 78, 76, 244)}`,
    () =>
      `${wall}<path d="M84 316V176a116 116 0 0 1 232 0v140Z" fill="#fff" opacity=".75"/><rect y="316" width="400" height="84" fill="${strong}" opacity=".5"/>${shadow(334, 108)}${emoji(thing, 84, 104, 232)}`,
    () =>
      `${wall}<path d="M400 0v400H120Z" fill="${strong}" opacity=".38"/><circle cx="66" cy="74" r="26" fill="${strong}" opacity=".5"/>${shadow(332, 110)}${emoji(thing, 74, 74, 252, -8)}`,
    () =>
      `${wall}<rect y="286" width="400" height="114" fill="#fff" opacity=".7"/><rect x="44" y="262" width="96" height="58" rx="8" fill="${strong}" opacity=".6"/><rect x="250" y="226" width="108" height="94" rx="8" fill="${strong}" opacity=".42"/>${shadow(338, 100)}${emoji(thing, 82, 102, 236)}`,
    () =>
      `${wall}<circle cx="330" cy="80" r="96" fill="#fff" opacity=".5"/><g opacity=".32">${emoji(thing, 236, 44, 128, 16)}</g>${shadow(336, 98)}${emoji(thing, 56, 104, 232)}`,
  ]
  // Indexes 0 to 5 give settings 0, 5, 4, 3, 2, 1, and index 6 gives (30 + 1) % 6 = 1. Setting and
  // shade run on cycles of different length, so a setting comes back in another colour: index 1
  // has setting 5 on shade 3, index 7 has setting 0 on shade 5.
  const drawn = settings[(index * 5 + Math.floor(index / 6)) % settings.length]!()
  // Scaling by 1.5 stretches the 400 grid over the 600 canvas, so coordinates inside the settings
  // stay in the smaller units.
  return picture(600, 600, `<g transform="scale(1.5)">${drawn}</g>`)
}

/** A dish, seen on a table. */
function dish(food: string, index: number): Picture {
  // Six tables and five cloths are both chosen by the plain index, so a pairing returns after 30
  // dishes: index 30 looks like index 0 apart from the food.
  const tables = ['#C98F5E', '#5E6B5A', '#D9CBB8', '#7A5A48', '#E8B96B', '#54616F']
  const cloths = ['#FFE3B8', '#FFD0C4', '#D5EBCB', '#FFF3DC', '#F6D2DB']
  const table = tables[index % tables.length]!
  const planks = [80, 160, 240, 320].map((x) => `<path d="M${x} 0v400" stroke="#000" stroke-width="2" opacity=".08"/>`).join('')
  // The cloth reaches past the left and bottom edges so that its rotation leaves no gap there. The
  // dark circle sits 6 right of and 12 below the plate, which reads as a shadow, and must be
  // painted before it.
  return picture(
    400,
    400,
    `<rect width="400" height="400" fill="${table}"/>${planks}<rect x="-60" y="90" width="330" height="380" fill="${cloths[index % cloths.length]}" transform="rotate(-14 100 300)"/>
    <circle cx="206" cy="214" r="164" fill="#000" opacity=".13"/><circle cx="200" cy="202" r="162" fill="#fff"/><circle cx="200" cy="202" r="124" fill="#F4F2EE"/><circle cx="200" cy="202" r="120" fill="#FBFAF7"/>
    ${emoji(food, 88, 86, 224)}`,
  )
}

const FOODS =
  'steaming-bowl hamburger pizza sushi dumpling fried-shrimp curry-rice spaghetti taco burrito bento-box hot-dog french-fries poultry-leg cut-of-meat shallow-pan-of-food green-salad sandwich pancakes waffle shortcake doughnut custard soft-ice-cream shaved-ice dango rice-ball oden fish-cake-with-swirl cooked-rice stuffed-flatbread falafel lobster crab meat-on-bone fondue pie birthday-cake cupcake croissant'

/**
 * These go through studio with index * 3 + 1 instead of the plain position. The third name gets 2
 * * 3 + 1 = 7, hence shade 21 % 8 = 5 and setting (35 + 1) % 6 = 0.
 */
const MEDICINE =
  'pill syringe adhesive-bandage thermometer stethoscope lotion-bottle~120 test-tube ph:first-aid-kit~0 pill~140 ph:face-mask~190 drop-of-blood ph:jar-label~140'

/** Two cats on one mat. */
function catsAsleep(): Picture {
  // Here x is the middle of the body, and the other parts are placed relative to it, while heights
  // are fixed so that both cats lie on the same mat. The tail is painted first so that the body
  // hides its root, and the face last. For x = 200 the body spans 88 to 312 and the head starts at
  // 88.
  const cat = (x: number, coat: string, dark: string, face: string) =>
    `<path d="M${x + 70} 330q70-10 56 40t-120 34" fill="none" stroke="${dark}" stroke-width="26" stroke-linecap="round"/><ellipse cx="${x}" cy="352" rx="112" ry="66" fill="${coat}"/>
    <path d="M${x + 10} 290q12 30 0 52M${x + 42} 294q14 30 4 52M${x + 72} 308q12 24 4 40" fill="none" stroke="${dark}" stroke-width="11" stroke-linecap="round"/>${emoji(face, x - 112, 274, 124, -14)}`
  // Painted from back to front: wall, window, floor, mat, cats. The second cat's body starts at
  // 298 and the first one's ends at 312, so the grey cat slightly overlaps the other. The colour
  // after # in its face name equals its coat colour; change both together.
  return picture(
    600,
    600,
    `<rect width="600" height="600" fill="#F3E9DC"/><rect x="70" y="50" width="200" height="170" rx="8" fill="#fff"/><rect x="82" y="62" width="84" height="146" fill="#BFE3FF"/><rect x="174" y="62" width="84" height="146" fill="#CFEAFF"/>
    <rect y="290" width="600" height="310" fill="#C9A37A"/><rect y="282" width="600" height="10" fill="#fff"/><ellipse cx="300" cy="416" rx="270" ry="96" fill="#7FA0A8"/><ellipse cx="300" cy="402" rx="256" ry="84" fill="#A9C6CB"/>
    ${cat(200, '#F2B25C', '#D9883A', 'cat-face')}${cat(410, '#9AA0A8', '#737982', 'cat-face#9aa0a8')}${emoji('potted-plant', 476, 184, 120)}${emoji('zzz', 300, 196, 76)}`,
  )
}

/**
 * Sky, sun and right-hand tree follow the index in cycles of 3, 4 and 2, so the whole scenery
 * repeats every 12 houses: index 12 has the same surroundings as index 0.
 */
function homeOutside(house: string, index: number): Picture {
  const skies = [
    ['#A9DCFF', '#EFF9FF'],
    ['#FFCFA8', '#FFF4E6'],
    ['#C5D3FF', '#F1F4FF'],
  ]
  // The cast holds as long as each sky has exactly two colours; the compiler sees rows of unknown
  // length and would not notice a missing one.
  const [top, low] = skies[index % skies.length] as [string, string]
  // The sun moves left in steps of 90, through 430, 340, 250 and 160, then starts over. The house
  // is painted after the left tree and before the right one, so where they meet it stands in front
  // of the first and behind the second.
  return picture(
    540,
    405,
    `${gradient('k', top, low)}<rect width="540" height="405" fill="url(#k)"/><circle cx="${430 - (index % 4) * 90}" cy="76" r="30" fill="#FFF3C4"/>
    <path d="M0 300q130-50 270-20t270-16v141H0Z" fill="#8CCB7E"/><path d="M0 350q200-40 540 0v55H0Z" fill="#6FB564"/>
    ${emoji('deciduous-tree', 20, 200, 120)}${emoji(house, 130, 72, 280)}${emoji(index % 2 ? 'evergreen-tree' : 'deciduous-tree', 404, 206, 116)}`,
  )
}

/**
 * Walls, floors and the framed picture cycle through 6, 4 and 3 choices, so a complete room
 * returns after 12 indexes.
 */
function room(furniture: string, index: number): Picture {
  const walls = ['#F3E9DC', '#E3ECF4', '#E9F1E4', '#F7E4E1', '#ECE7F5', '#F4F1EA']
  const floors = ['#C9A37A', '#B98D63', '#D6B68F', '#A88460']
  // The seams fan out towards the viewer to give the floor depth. At the bottom edge x = 90 lands
  // on 90 * 1.6 - 162 = -18, x = 450 on 558, and the middle one, 270, stays at 270 and so runs
  // straight down.
  const seam = [90, 180, 270, 360, 450]
    .map((x) => `<path d="M${x} 300 ${x * 1.6 - 162} 405" stroke="#000" stroke-width="2" opacity=".1"/>`)
    .join('')
  // The furniture is 240 wide from 160, so its middle is 280, the same as the rug's. Its lower
  // edge is at 112 + 240 = 352, close to the rug's centre line at 350; moving one means moving the
  // other.
  return picture(
    540,
    405,
    `<rect width="540" height="405" fill="${walls[index % walls.length]}"/><rect x="56" y="56" width="130" height="140" rx="6" fill="#fff"/><rect x="66" y="66" width="52" height="120" fill="#BFE3FF"/><rect x="124" y="66" width="52" height="120" fill="#CFEAFF"/>
    <rect x="400" y="70" width="84" height="64" rx="4" fill="#fff"/><rect x="408" y="78" width="68" height="48" fill="${['#FFB199', '#9CC7A6', '#9DB7E8'][index % 3]}"/>
    <rect y="300" width="540" height="105" fill="${floors[index % floors.length]}"/><rect y="292" width="540" height="10" fill="#fff"/>${seam}<ellipse cx="280" cy="350" rx="190" ry="30" fill="#fff" opacity=".35"/>
    ${emoji(furniture, 160, 112, 240)}${emoji('potted-plant', 430, 232, 96)}`,
  )
}

const HOUSES =
  'house house-with-garden office-building hotel houses house~140 house-with-garden~90 office-building~60 department-store hut house~220 building-construction factory convenience-store bank house-with-garden~300'
const ROOMS =
  'couch-and-lamp bed bathtub chair door couch-and-lamp~160 bed~120 toilet shower television framed-picture couch-and-lamp~260 bed~220 window'

/**
 * Drawn by studio at index * 7 + 2, which gives this list its own run of backdrops. The second
 * name gets 9, hence shade (27 + 1) % 8 = 4 and setting (45 + 1) % 6 = 4.
 */
const SERVICES =
  'broom bucket hammer-and-wrench wrench plunger ph:washing-machine~205 ph:fan~190 person-getting-massage person-getting-haircut nail-polish ph:paint-roller~30 delivery-truck locked-with-key poodle baby-bottle cook camera ph:flower-lotus~330 scissors bathtub'

const FACES =
  'man woman boy girl man-beard woman-curly-hair old-man old-woman man-curly-hair woman-blonde-hair man-red-hair woman-red-hair man-cook woman-artist man-technologist woman-teacher man-office-worker woman-student man-pilot woman-scientist panda cat-face dog-face fox rabbit-face koala tiger-face bear penguin frog lion hamster unicorn pig-face monkey-face owl chicken wolf polar-bear front-facing-baby-chick'

function avatar(face: string, index: number): Picture {
  // The lightest shade is skipped, leaving a stronger background behind the face. A step of 5
  // gives rows 0, 5, 2, 7, 4, 1, 6, 3, and index 8 starts again at row 0.
  const [, middle, strong] = SHADES[(index * 5) % SHADES.length]!
  return picture(240, 240, `${gradient('a', middle, strong, 30)}<rect width="240" height="240" fill="url(#a)"/>${emoji(face, 28, 36, 184)}`)
}

/** In the order of the mall's shops, followed by a cleaning service, the warehouses and others. */
const SHOP_MARKS =
  'storefront crown device-mobile laptop television-simple dress t-shirt sneaker suitcase-rolling flower-tulip hand-soap cookie wine carrot baby armchair cooking-pot tent sketch-logo book-open cat car fan coat-hanger barbell flower-lotus bread orange needle coffee heart broom warehouse package shipping-container cube sun leaf game-controller star'
/**
 * Gradient start and end. The second colour also paints the mark itself on a white disc in one of
 * the looks, so it has to be dark enough to show up on white.
 */
const SHOP_COLOURS = [
  ['#FF8A5C', '#F2384A'],
  ['#5AA2FF', '#2F5BEA'],
  ['#43C889', '#0D8F5B'],
  ['#FFC14D', '#F08A00'],
  ['#B88BFF', '#7440E0'],
  ['#4C566A', '#1F2533'],
  ['#FF9CC2', '#E8467F'],
  ['#5CD0DA', '#0F93A8'],
]

/**
 * The suffix -fill is added to each mark, so a new entry in the list must be an icon name that
 * also exists in that variant.
 */
function shopLogo(mark: string, index: number): Picture {
  // The same walk as in studio: eight different pairs, then a start shifted by one. Index 8 gets
  // pair 1, where index 0 had pair 0.
  const [from, to] = SHOP_COLOURS[(index * 3 + Math.floor(index / 8)) % SHOP_COLOURS.length] as [string, string]
  // All three looks are built on each call and one is kept. They alternate by index % 3, so a
  // colour pair that returns does not have to return in the same look.
  const looks = [
    `<rect width="240" height="240" fill="url(#o)"/>${glyph(`${mark}-fill`, 58, 58, 124, '#fff')}`,
    `<rect width="240" height="240" fill="#fff"/><circle cx="120" cy="120" r="104" fill="url(#o)"/>${glyph(`${mark}-fill`, 68, 68, 104, '#fff')}`,
    `<rect width="240" height="240" fill="url(#o)"/><circle cx="120" cy="120" r="86" fill="#fff"/>${glyph(`${mark}-fill`, 72, 72, 96, to)}`,
  ]
  return picture(240, 240, gradient('o', from, to, 35) + looks[index % looks.length]!)
}

/** A business licence that nobody can mistake for a real one. */
const licence = picture(
  900,
  640,
  `<rect width="900" height="640" fill="#F6EFDC"/><rect x="24" y="24" width="852" height="592" fill="none" stroke="#C9A24B" stroke-width="10"/><rect x="40" y="40" width="820" height="560" fill="#FFFDF6" stroke="#C9A24B" stroke-width="2"/>
  <circle cx="450" cy="106" r="38" fill="#D9342B"/>${glyph('star-fill', 424, 80, 52, '#FFD95A')}${text('营业执照', 450, 214, 62, '#2B2B2B', { spacing: 18 })}
  ${['名　　称　演示商户', '类　　型　有限责任公司', '住　　所　演示市样本路1号', '经营范围　日用百货、数码产品、服装鞋帽的销售'].map((line, index) => text(line, 110, 300 + index * 56, 27, '#4A4A4A', { anchor: 'start', weight: 400 })).join('')}
  <g opacity=".16" transform="rotate(-16 450 400)">${text('演示样本', 450, 440, 150, '#D9342B', { spacing: 24 })}</g>`,
)

/**
 * The lettering keeps to the left and the things stand on a platform around x = 860. The seed
 * affects the dots alone, so changing it leaves text and things where they are.
 */
function banner(title: string, line: string, action: string, colours: [string, string], things: string[], seed: number): Picture {
  const next = seededRandom(seed)
  // Each dot takes three numbers from the generator in the order x, y, r, and unwanted dots are
  // dropped afterwards. Changing the filter therefore does not move the dots that remain. A dot at
  // (300, 200) would lie behind the title and goes, while one at (300, 60) stays. Fewer than
  // twelve usually survive.
  const dots = Array.from({ length: 12 }, () => ({ x: next() * 1125, y: next() * 510, r: 4 + next() * 10 }))
    // No dots behind the lettering: they would look like part of it.
    .filter(({ x, y }) => x > 620 || y < 90 || y > 440)
    .map(({ x, y, r }) => `<circle cx="${Math.round(x)}" cy="${Math.round(y)}" r="${Math.round(r)}" fill="#fff" opacity=".35"/>`)
    .join('')
  // The order of the list decides the place: the first thing is the large one in the middle, then
  // left, then right.
  const [main = '', left = '', right = ''] = things
  // The side things are painted before the main one, which covers their inner edges. The button
  // allows 34 per character, its font size, plus 36 of padding on both sides: three characters
  // give 3 * 34 + 72 = 174, four give 208. This suits full-width Chinese characters; narrower
  // Latin letters would leave extra space on the right.
  return picture(
    1125,
    510,
    `${gradient('b', ...colours, 80)}<rect width="1125" height="510" fill="url(#b)"/><circle cx="860" cy="250" r="270" fill="#fff" opacity=".13"/><circle cx="860" cy="250" r="196" fill="#fff" opacity=".16"/>${dots}
    <path d="M660 404v40c0 66 400 66 400 0v-40Z" fill="#fff" opacity=".55"/><ellipse cx="860" cy="404" rx="200" ry="42" fill="#fff" opacity=".92"/>
    ${emoji(left, 636, 232, 150, -10)}${emoji(right, 934, 226, 156, 10)}<ellipse cx="860" cy="404" rx="110" ry="13" fill="#000" opacity=".12"/>${emoji(main, 720, 112, 288)}
    ${text(title, 70, 208, 88, '#fff', { anchor: 'start', spacing: 2 })}${text(line, 74, 280, 36, '#fff', { anchor: 'start', weight: 400 })}
    <rect x="72" y="328" width="${action.length * 34 + 72}" height="72" rx="36" fill="#fff"/>${text(action, 108, 376, 34, colours[1], { anchor: 'start' })}`,
  )
}

/**
 * Position in this list becomes the number in the file name, so reordering the banners changes
 * which one a path such as static/demo/banners/home-1.png shows.
 */
const BANNERS = [
  banner(
    '夏日焕新季',
    '清凉好物，每满 200 减 30',
    '立即逛逛',
    ['#FF9A5C', '#FE3F4F'],
    ['shopping-bags', 'sunglasses', 'tropical-drink'],
    3,
  ),
  banner(
    '数码新品日',
    '手机、耳机、相机，新机到手',
    '看新品',
    ['#6FA8FF', '#3D5BF0'],
    ['headphone', 'mobile-phone', 'camera-with-flash'],
    5,
  ),
  banner('鲜果直达', '今天下单，明早到家', '去尝鲜', ['#8BD66B', '#1FA463'], ['watermelon', 'grapes', 'strawberry'], 8),
  banner('美妆心动价', '口红、护肤、香氛，好价常在', '挑一件', ['#FF9CC2', '#E5478A'], ['lipstick', 'lotion-bottle', 'nail-polish'], 11),
  banner('一城好味道', '附近好店，半小时送到', '点外卖', ['#FFC14D', '#F57C1F'], ['hamburger', 'bubble-tea', 'steaming-bowl'], 14),
]

/** Numbers drawings as name-1.png, name-2.png, … below static/demo/. */
function series<T>(name: string, items: readonly T[], draw: (item: T, index: number) => Picture): Drawings {
  // Files count from 1 while draw receives the index from 0, so the picture in name-1.png was
  // drawn with index 0.
  return Object.fromEntries(items.map((item, index) => [`static/demo/${name}-${index + 1}.png`, draw(item, index)]))
}

/**
 * Splits at each single space, so names must be separated by exactly one: a doubled space would
 * yield an empty name that still takes a number and moves the following ones.
 */
const words = (list: string) => list.split(' ')

/**
 * Spreads all series into one object, where a later entry replaces an earlier one with the same
 * path, so series names must stay distinct. For goods, shift is the category's position in GOODS;
 * multiplied by 5 it makes each category start on another backdrop. The first computer is drawn at
 * index 5, the first appliance at 10. Adding a category in the middle changes the backdrops of
 * those after it.
 */
export const demoDrawings: Drawings = {
  ...Object.entries(GOODS).reduce<Drawings>((all, [category, things], shift) => {
    // A category without an entry in goodsColours gets an empty list, so its goods keep their own
    // colours and no colour variants are made.
    const dyes = Object.values(goodsColours[category as GoodsCategory] ?? {})
    // The main colour is appended after #, behind any hue shift. mainColourIndex must stay below
    // the number of dyes, otherwise the name would end in #undefined.
    const shown = words(things).map((thing, index) =>
      dyes.length ? `${thing}#${dyes[mainColourIndex(category as GoodsCategory, index)]}` : thing,
    )
    // The detail view adds 3 to the index, which always changes both shade and setting. The other
    // colours keep the index of the main picture, so only the thing changes when a colour is
    // picked. Their suffix is the dye's position from 1, and the main colour is skipped because
    // the unsuffixed file already shows it: with three dyes and main index 0, the first item adds
    // -1-2.png and -1-3.png. Variants start from the plain names, so no thing carries two dyes.
    return {
      ...all,
      ...series(`goods/${category}`, shown, (thing, index) => studio(thing, index + shift * 5)),
      // The same goods in another setting, for their detail page.
      ...series(`goods/${category}-view`, shown, (thing, index) => studio(thing, index + shift * 5 + 3)),
      ...Object.fromEntries(
        words(things).flatMap((thing, index) =>
          dyes.flatMap((dye, colour) =>
            colour === mainColourIndex(category as GoodsCategory, index)
              ? []
              : [[`static/demo/goods/${category}-${index + 1}-${colour + 1}.png`, studio(`${thing}#${dye}`, index + shift * 5)] as const],
          ),
        ),
      ),
    }
  }, {}),
  'static/demo/moments/cats.png': catsAsleep(),
  ...series('banners/home', BANNERS, (drawing) => drawing),
  ...series('shops/shop', words(SHOP_MARKS), shopLogo),
  ...series('shops/licence', [licence], (drawing) => drawing),
  ...withLargeVersions(series('dishes/dish', words(FOODS), dish)),
  ...series('medicine/medicine', words(MEDICINE), (thing, index) => studio(thing, index * 3 + 1)),
  ...series('houses/house', words(HOUSES), homeOutside),
  ...series('houses/room', words(ROOMS), room),
  ...series('services/service', words(SERVICES), (thing, index) => studio(thing, index * 7 + 2)),
  ...series('avatars/avatar', words(FACES), avatar),
}
