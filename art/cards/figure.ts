/*
 * Builds an athlete as filled SVG paths plus finer line work, in a coordinate system with the hips
 * at the origin and y increasing downwards. `drawAthlete` picks a pose, derives the joints from
 * its angles or hand positions, and adds limbs, body and head to one shared list whose order is
 * the painting order. The near arm and what it holds come last and are split off again, so that
 * the line work can go between them and the body. The result carries the shapes for a common
 * outline, the finished picture as markup, and a box from which a caller can compute scale and
 * position.
 */
import type { Athlete, Sport } from './athletes'
import { letter } from './letters'
import { at, createSeries, pick, round, type Point } from './numbers'
import { poses, type Limb, type Pose } from './poses'

// Draws an athlete in action from tapered limbs. `poses.ts` explains the units.

export interface Kit {
  jersey: string
  trim: string
  number: string
  /** The whole figure is mirrored later, so its text must be mirrored here too. */
  mirrored: boolean
}

/** Shapes with their fill colours. A common outline around all shapes makes the figure look like a sticker. */
export interface Drawing {
  /**
   * Later entries cover earlier ones. Some exist mainly for the outline and the box, such as the
   * white disc under a basketball.
   */
  shapes: [path: string, paint: string][]
  /** Fine lines on top, without an outline. */
  details: string
  /**
   * Measured in pose units from the hips, so `top` is normally negative.
   */
  box: { left: number; top: number; right: number; bottom: number }
}

/**
 * Ordered from light to dark. `drawAthlete` compares the index itself with 0 and 2, so a new order
 * would change hair and shadows too.
 */
const skins = ['#F2C6A4', '#E0A67E', '#C4845A', '#9A5F3E', '#74452D']
/**
 * The first three are the dark ones, and the only ones used when the skin index is above 0.
 */
const hairs = ['#231A18', '#1B1E28', '#3B2A22', '#7A4B2A', '#C9924A']

const add = ([x, y]: Point, [dx, dy]: Point): Point => [x + dx, y + dy]
/**
 * Sine gives x and cosine gives y because 0 degrees points down: `turn(90, 1)` is [1, 0], and
 * `turn(180, 1)` is [0, -1], which is up on the screen.
 */
const turn = (angle: number, length: number): Point => [
  Math.sin((angle * Math.PI) / 180) * length,
  Math.cos((angle * Math.PI) / 180) * length,
]
/**
 * `part` is not limited to 0 to 1. The hockey stick uses a larger value to continue the line
 * beyond `b`.
 */
const between = ([ax, ay]: Point, [bx, by]: Point, part: number): Point => [ax + (bx - ax) * part, ay + (by - ay) * part]

/**
 * Two half arcs, because SVG leaves out an arc that ends where it starts. They run in the same
 * direction as the outline from `taper`, so joined paths that overlap fill as one area without
 * holes.
 */
const disc = ([x, y]: Point, r: number, ry = r) =>
  `M${at([x - r, y])}a${round(r)} ${round(ry)} 0 1 0 ${round(r * 2)} 0a${round(r)} ${round(ry)} 0 1 0 ${round(-r * 2)} 0Z`

/** Path of a limb with round ends, of radius `ra` at `a` and `rb` at `b`. */
function taper(a: Point, ra: number, b: Point, rb: number): string {
  const [dx, dy] = [b[0] - a[0], b[1] - a[1]]
  // If both ends coincide, dividing by 1 instead of 0 keeps NaN out of the path, which then
  // shrinks to a point.
  const length = Math.hypot(dx, dy) || 1
  // Unit vector at right angles to the limb. For a limb that points straight down it is [-1, 0],
  // so the path goes down the left side, round the lower end, up the right side and round the top.
  const side: Point = [-dy / length, dx / length]
  const on = (point: Point, r: number) => at([point[0] + side[0] * r, point[1] + side[1] * r])
  return `M${on(a, ra)}L${on(b, rb)}A${rb} ${rb} 0 0 0 ${on(b, -rb)}L${on(a, -ra)}A${ra} ${ra} 0 0 0 ${on(a, ra)}Z`
}

/**
 * Limb lengths are the same for every athlete and pose. An arm reaches at most 14.5 + 13 = 27.5
 * from the shoulder.
 */
const upperArm = 14.5
const forearm = 13
const thigh = 22
const calf = 21
/** Height of the ice, where a hockey stick ends. */
const ice = 38

/**
 * Finds the elbow and hand for either form of `Limb`. Given angles are both measured from straight
 * down, so the forearm's angle is not relative to the upper arm. Given a hand position, the elbow
 * is calculated from the triangle of shoulder, elbow and hand.
 */
function bendArm(shoulder: Point, limb: Limb): [elbow: Point, hand: Point] {
  if (!('hand' in limb)) {
    const elbow = add(shoulder, turn(limb[0], upperArm))
    return [elbow, add(elbow, turn(limb[1], forearm))]
  }
  const [dx, dy] = [limb.hand[0] - shoulder[0], limb.hand[1] - shoulder[1]]
  // Stopping 0.1 short of full reach keeps the cosine below within 1, so `Math.acos` returns a
  // number. A target that is too far away leaves the hand on the line towards it. A target must
  // also be at least 1.5 away, the difference between the two arm lengths.
  const distance = Math.min(Math.hypot(dx, dy), upperArm + forearm - 0.1)
  // The arguments are x, then y, the reverse of the usual order, to match `turn`: a hand straight
  // below the shoulder gives 0.
  const aim = (Math.atan2(dx, dy) * 180) / Math.PI
  // Angle at the shoulder by the law of cosines. At a distance of 20 the cosine is 441.25 / 580,
  // so the upper arm turns about 40 degrees away from the line to the hand, to the side that
  // `bend` selects.
  const spread = (Math.acos((upperArm ** 2 + distance ** 2 - forearm ** 2) / (2 * upperArm * distance)) * 180) / Math.PI
  return [add(shoulder, turn(aim + spread * limb.bend, upperArm)), add(shoulder, turn(aim, distance))]
}

/** Shadow colours: `dim` covers far limbs, `soft` the lower side of near ones. */
const dim = 'rgba(20,16,40,.28)'
const soft = 'rgba(20,16,40,.15)'

/** Path of the shadow on a limb with the same ends. */
const shadeOf = (a: Point, ra: number, b: Point, rb: number) =>
  taper(add(a, [ra * 0.5, ra * 0.3]), round(ra * 0.42), add(b, [rb * 0.5, rb * 0.3]), round(rb * 0.42))

/**
 * `seed` selects the pose and small extras, while hair depends on the athlete alone. Apart from
 * the chest number, nothing here takes account of mirroring.
 */
export function drawAthlete(sport: keyof typeof poses, { name, skin: tone, isWoman }: Athlete, kit: Kit, seed: number): Drawing {
  const pose: Pose = pick(poses[sport], seed)
  // Seeded from the name only, so an athlete keeps the same hair on every card. The order of the
  // `look()` calls matters: hair colour, then cut, then beard. Another call in between would
  // change existing athletes.
  const look = createSeries(name.length * 31 + name.charCodeAt(0) * 7 + name.charCodeAt(name.length - 1))
  const skin = pick(skins, tone)
  // A value of 0.7 gives index 2 of the first three colours, or index 3 of all five when `tone` is
  // 0.
  const hair = pick(hairs, Math.floor(look() * (tone > 0 ? 3 : 5)))
  const { jersey, trim } = kit
  const armoured = sport === 'Football' || sport === 'Hockey'
  // Part of the upper arm that the sleeve covers. 0 means no sleeve, and `drawArm` relies on that
  // being falsy.
  const sleeve = sport === 'Basketball' ? 0 : armoured ? 0.8 : 0.55
  // Widens shoulders, sleeves and the upper body, but not the waist: at 1.18 each shoulder is
  // about 9 units from the spine instead of 7.6.
  const bulk = armoured ? 1.18 : 1
  // Here the legs are drawn in the skin colour first, with shorts on top in the colour of `legs`.
  // In other sports `legs` colours the whole leg.
  const bare = sport === 'Basketball' || sport === 'Soccer' || sport === 'Tennis'
  const legs = bare ? jersey : sport === 'Baseball' ? '#F3F1EA' : trim
  const shapes: Drawing['shapes'] = []
  const details: string[] = []
  const draw = (path: string, paint: string) => shapes.push([path, paint])

  const hip: Point = [0, 0]
  // Unit vector along the spine. Without a lean it is [0, -1], and a positive lean tips it to the
  // right, the direction the figure faces.
  const up = turn(180 - pose.lean, 1)
  const along = (part: number): Point => [up[0] * part, up[1] * part]
  // Points forward, at right angles to the spine. Positive distances in `beside` therefore lead to
  // the far shoulder and hip, negative ones to the near side.
  const across: Point = [-up[1], up[0]]
  const neck = along(27)
  const beside = (point: Point, part: number): Point => [point[0] + across[0] * part, point[1] + across[1] * part]
  const shoulders = { far: beside(along(24), 7.6 * bulk), near: beside(along(24), -7.6 * bulk) }
  const hips = { far: beside(hip, 3.4), near: beside(hip, -3.4) }

  // Adds an arm to `shapes` and returns the hand, where props and most balls are attached. The
  // sleeve follows the skin so that it covers the upper arm.
  const drawArm = (side: 'far' | 'near') => {
    const limb = side === 'far' ? pose.farArm : pose.nearArm
    const [elbow, hand] = bendArm(shoulders[side], limb)
    const paths: [string, string][] = [
      [taper(shoulders[side], 3.9, elbow, 3), skin],
      [taper(elbow, 3.1, hand, 2), sport === 'Hockey' ? jersey : skin],
      [disc(hand, armoured ? 3.3 : 2.5), armoured ? trim : skin],
    ]
    if (sleeve) paths.push([taper(shoulders[side], 5 * bulk, between(shoulders[side], elbow, sleeve), 4.4 * bulk), jersey])
    else if (seed % 3 === 0) paths.push([taper(between(elbow, hand, 0.62), 2.6, between(elbow, hand, 0.76), 2.5), trim])
    for (const [path, paint] of paths) draw(path, paint)
    // Both shadows form one path, so their overlap at the elbow is not darkened twice.
    if (side === 'near') draw(shadeOf(shoulders.near, sleeve ? 4.6 : 3.6, elbow, 2.9) + shadeOf(elbow, 2.9, hand, 1.9), soft)
    return hand
  }
  // Adds a leg with its clothes and shoe, from the skin outwards, and returns the toe, which
  // positions the ball in soccer.
  const drawLeg = (side: 'far' | 'near') => {
    const [first, second] = side === 'far' ? pose.farLeg : pose.nearLeg
    const knee = add(hips[side], turn(first, thigh))
    const ankle = add(knee, turn(second, calf))
    // The foot is turned 78 degrees forward from the calf, but at most to 96, just above
    // horizontal. A calf at -30 gives 48, while one at 58 gives 96 instead of 136.
    const toe = add(ankle, turn(Math.min(second + 78, 96), 6.4))
    const heel = add(ankle, turn(second - 40, 1.4))
    draw(taper(hips[side], 6, knee, 4), bare ? skin : legs)
    // The calf keeps its width for the first third and narrows only in the next shape. That one
    // starts at 0.3, before this one ends at 0.35, so no gap shows.
    draw(taper(knee, 4.1, between(knee, ankle, 0.35), 4), bare ? skin : legs)
    draw(taper(between(knee, ankle, 0.3), 4.1, ankle, 2.3), bare ? skin : legs)
    if (bare) draw(taper(hips[side], 7, between(hips[side], knee, sport === 'Basketball' ? 0.82 : 0.62), 6.6), legs)
    if (sport !== 'Basketball')
      draw(
        taper(between(knee, ankle, sport === 'Tennis' ? 0.8 : 0.38), sport === 'Tennis' ? 2.9 : 4, ankle, 2.5),
        sport === 'Tennis' ? '#fff' : sport === 'Soccer' ? trim : jersey,
      )
    else draw(taper(between(knee, ankle, 0.72), 3, ankle, 2.6), '#fff')
    if (side === 'near') {
      // The thigh's shadow ends just below the shorts, at 0.84 for a hem at 0.82, or at the knee
      // for long trousers.
      const hem = between(hips.near, knee, bare ? (sport === 'Basketball' ? 0.84 : 0.64) : 1)
      draw(shadeOf(hips.near, 6, hem, bare ? 6.4 : 4) + shadeOf(knee, 3.6, ankle, 2.2), soft)
      if (sport !== 'Baseball') {
        const [from, to] = [between(hips.near, knee, 0.1), between(hips.near, knee, bare ? (sport === 'Basketball' ? 0.94 : 0.74) : 0.8)]
        // At right angles to the thigh, which places the stripe along its rear edge. It is further
        // out on shorts because they are wider than the leg.
        const outside = turn(first - 90, bare ? 4.6 : 2.6)
        draw(taper(add(from, outside), 0.9, add(to, outside), 0.9), bare ? trim : jersey)
      }
    }
    draw(taper(heel, 2.9, toe, 2), sport === 'Hockey' ? '#22242E' : '#F8F8FA')
    const sole = [add(heel, turn(second, 2.6)), add(toe, turn(second, 2))] as const
    // A skate's blade is a shape, so it gets the common outline. A shoe's sole is only a detail
    // line, painted after the body.
    if (sport === 'Hockey') draw(taper(add(sole[0], turn(second, 1)), 0.6, add(sole[1], turn(second, 1.4)), 0.6), '#D7DEE8')
    else details.push(`<path d="M${at(sole[0])}L${at(sole[1])}" stroke="${trim}" stroke-width="1.3" stroke-linecap="round"/>`)
    return toe
  }

  // Behind the body
  const farHand = drawArm('far')
  if (pose.prop === 'glove') draw(disc(farHand, 5.4, 6), '#8A5230')
  drawLeg('far')
  // At this point the list holds only the far arm, a possible glove and the far leg. Joining them
  // into one path gives an even shadow where they overlap, so this must come before the near leg
  // is drawn.
  const shaded = shapes.map(([path]) => path).join('')
  // On light skin, the darker shadow would look like another colour.
  draw(shaded, tone < 2 ? soft : dim)
  const toe = drawLeg('near')

  // Body
  const body = [
    beside(along(25), -6 * bulk),
    beside(along(25), 6 * bulk),
    beside(along(12), 5.6),
    beside(along(-1), 5.4),
    beside(along(-1), -5.4),
    beside(along(12), -5.6),
  ]
  const [a, b, c, d, e, f] = body.map(at)
  // The neck comes before the jersey, which covers its lower end.
  draw(taper(neck, 3.2, along(31), 2.9), skin)
  draw(`M${a}Q${at(along(28))} ${b}L${c}L${d}L${e}L${f}Z`, jersey)
  shapes.push([
    `${taper(body[0] ?? hip, 3.4, body[5] ?? hip, 2.6)}${taper(body[1] ?? hip, 3.4, body[2] ?? hip, 2.6)}${taper(body[4] ?? hip, 2.6, body[5] ?? hip, 2.6)}${taper(body[3] ?? hip, 2.6, body[2] ?? hip, 2.6)}`,
    jersey,
  ])
  const chestNumber = letter(kit.number, 0, 0, 10.5, { color: trim, weight: 0.21, anchor: 'middle' })
  // These coordinates describe an upright body, and the group turns them around the hips by the
  // lean. The number is flipped when `mirrored` is set, so that the later flip of the whole figure
  // makes it readable again.
  details.push(
    `<g transform="rotate(${pose.lean})"><path d="M${round(9.3 * bulk)} -24Q7.8 -12 7.9 1L4.4 1.2Q5.6 -12 ${round(5.4 * bulk)} -26Z" fill="${soft}"/><path d="M-3.6 -28.2Q0 -22.6 3.6 -28.2" fill="none" stroke="${trim}" stroke-width="1.6"/>
<path d="M-7.4 1.4H7.4" stroke="${bare ? trim : '#23252F'}" stroke-width="1.6" stroke-linecap="round"/><g transform="translate(-.6 -7.6)${kit.mirrored ? ' scale(-1 1)' : ''}">${chestNumber}</g></g>`,
  )

  // Head
  const head = add(neck, turn(180 - pose.lean * 0.5, 9.6))
  // The head follows only part of the body's lean. With a lean of 30 and a nod of -18 the tilt is
  // 12 - 18 = -6, so the athlete looks slightly up.
  const tilt = round(pose.lean * 0.4 + (pose.nod ?? 0))
  const onHead = (path: string) => movePath(path, head, tilt)
  // Collects line work in head coordinates. It goes into `details` with the same position and tilt
  // that `movePath` gives the head's shapes.
  const face: string[] = []
  if (sport === 'Football' || sport === 'Hockey') {
    draw(onHead(headShape), skin)
    draw(onHead(helmetShape), jersey)
    face.push(`<path d="M-4.6 -6.6Q0 -9.6 5 -6.2" fill="none" stroke="${trim}" stroke-width="1.7"/>`)
    face.push(
      sport === 'Football'
        ? `<path d="M1.6 2.2L7.4 2.6M1.4 5L7 5.4M7.4 -.6L7.2 5.4" fill="none" stroke="#E9ECF2" stroke-width="1"/>`
        : `<path d="M1 -2.8L7 -2.6L6.8 1.4L1.6 1Z" fill="#CFEAF5" opacity=".75"/>`,
    )
  } else {
    // Long hair is drawn before the head, so the head covers its inner edge.
    if (isWoman) draw(onHead('M-4 -4Q-13 -5 -12 4Q-11 8 -13 10Q-7 10 -7 4Q-7 0 -4 0Z'), hair)
    draw(onHead(headShape), skin)
    const cut = Math.floor(look() * 4)
    draw(onHead(isWoman ? 'M-5.8 1.6Q-7.4 -8.2 0 -8Q5.8 -7.8 5.6 -2.6Q1 -3 -1 -5Q-2 -1 -5.8 1.6Z' : pick(cuts, cut)), hair)
    // Only reached for men, with a chance of 40 percent. It must stay the last use of `look`.
    if (!isWoman && look() < 0.4) draw(onHead('M-3.4 2Q-3 7.6 2.4 7.6Q5.2 7 5 3.4Q3 4.6 1 3.4Q-1 4 -3.4 2Z'), hair)
    if (sport === 'Baseball') {
      draw(onHead('M-6.2 -1.4Q-7 -9 0 -9Q6 -8.8 5.8 -2.6L10.6 -1.6Q10 -.2 5 -1.2Z'), jersey)
      face.push(`<path d="M5.6 -2.6L10 -1.5" stroke="${trim}" stroke-width="1"/>`)
    } else if (sport === 'Tennis' || seed % 4 === 1)
      face.push(`<path d="M-5.6 -2.2Q0 -5 5.5 -3.2" fill="none" stroke="${trim}" stroke-width="1.7"/>`)
  }
  face.push(
    '<path d="M1.2 -1.5L3 -1.7M4.4 -1.7L5.4 -1.6" stroke="#2A1D1A" stroke-width=".8" stroke-linecap="round"/><g fill="#2A1D1A"><circle cx="2.3" cy="-.1" r=".65"/><circle cx="4.8" cy="-.1" r=".55"/></g><path d="M2.4 3.4Q3.8 4.2 4.8 3.2" fill="none" stroke="#7A2E2A" stroke-width=".7" stroke-linecap="round"/>',
  )
  details.push(`<g transform="translate(${at(head)}) rotate(${tilt})">${face.join('')}</g>`)

  // In front of the body, so drawn after its details
  const front: string[] = []
  // Everything added to `shapes` from this index on is painted after the details.
  const count = shapes.length
  const nearHand = drawArm('near')
  if (pose.prop === 'bat') {
    // Leaning back, the bat points forward and up. Otherwise it points up and behind the head.
    const aim = pose.lean < 0 ? 118 : 205
    draw(taper(add(nearHand, turn(aim + 180, 3)), 0.9, add(nearHand, turn(aim, 30)), 2.2), '#D9A25C')
  }
  if (pose.prop === 'stick') {
    // Continues the line through both hands down to the ice. From hands at [13, -16] and [25, 0]
    // the part is 54 / 16 = 3.375, so the blade is at x = 53.5. The hands must differ in height,
    // or this divides by zero.
    const blade = between(nearHand, farHand, (ice - nearHand[1]) / (farHand[1] - nearHand[1]))
    draw(taper(nearHand, 0.9, blade, 1), '#2B2E3A')
    draw(taper(blade, 1.5, add(blade, [9, 0.6]), 1.2), trim)
    draw(disc(add(blade, [15, 1.4]), 2.8, 1.3), '#16181F')
  }
  if (pose.prop === 'racket') {
    const aim = pose.lean < 0 ? 215 : 112
    // The ring is 7.6 high on each side of its middle, so it begins 9.4 from the hand and meets
    // the shaft, which is 10 long.
    const middle = add(nearHand, turn(aim, 17))
    draw(taper(nearHand, 0.9, add(nearHand, turn(aim, 10)), 0.8), '#2B2E3A')
    // The angle is negated because `turn` counts anticlockwise on the screen and SVG rotates
    // clockwise.
    const ring = `transform="translate(${at(middle)}) rotate(${-aim})"`
    front.push(
      `<g ${ring} fill="none" stroke-linecap="round"><ellipse rx="5.6" ry="7.6" fill="#fff" fill-opacity=".35" stroke="${trim}" stroke-width="1.5"/><path d="M-5 -2.4H5M-5.4 0H5.4M-5 2.4H5M-2.4 -6.6V6.6M0 -7V7M2.4 -6.6V6.6" stroke="#fff" stroke-width=".4"/></g>`,
    )
  }
  if (pose.ball) {
    const from = sport === 'Soccer' ? toe : nearHand
    front.push(drawBall(sport, add(from, pose.ball)))
    const [x, y] = add(from, pose.ball)
    // The two large balls also become white shapes, which gives them an outline and a place in the
    // box. The picture of the ball in `front` is painted over them.
    if (sport === 'Basketball' || sport === 'Soccer') shapes.push([disc([x, y], sport === 'Soccer' ? 5 : 5.8), '#fff'])
  }
  // `splice` also removes these shapes from the list, which leaves only those under the details.
  // In spite of the name, they are painted in front of the body.
  const behind = shapes.splice(count)
  const box = measure([...shapes, ...behind])
  const paint = (list: Drawing['shapes']) => list.map(([path, fill]) => `<path d="${path}" fill="${fill}"/>`).join('')
  return { shapes: [...shapes, ...behind], details: paint(shapes) + details.join('') + paint(behind) + front.join(''), box }
}

/**
 * Head shapes are centred on the head and face right. They may use only absolute commands with
 * coordinate pairs, because `movePath` rewrites nothing else.
 */
const headShape = 'M-5.2 -1Q-5.6 -7.2 .4 -7.2Q5.8 -7 5.8 -1.4L6.6 1.2L5.6 1.8Q5.6 7.2 2.2 7.4Q-3.4 6.6 -5.2 -1Z'
const helmetShape = 'M-5 5.4Q-8 2 -7.6 -2.6Q-6.6 -9.6 .6 -9.4Q7.4 -9 7.6 -2.8L1.2 -2.8L.8 4.6Q-2 6.6 -5 5.4Z'
const cuts = [
  'M-5.6 .6Q-7.4 -8.6 .4 -8.4Q6.4 -8 6 -2.8Q4.6 -5 0 -4.8Q-3 -4.6 -3.4 -1Z',
  'M-5.4 0Q-7 -10.6 .2 -10.4Q7.2 -10.4 6 -3.2Q3 -5 -1 -4.6Q-3.4 -4 -3.8 0Z',
  'M-4.8 1.6Q-9.4 1 -8.4 -4.4Q-9 -9.6 -3.6 -10.4Q0 -13 4 -10.6Q8.6 -9.4 6.8 -3.4Q3 -5.4 -.6 -4.4Q-3.4 -3 -4.8 1.6Z',
  'M-5.4 -.4Q-6.6 -8 .4 -7.9Q5.8 -7.6 5.8 -3Q2 -5.4 -1.6 -5Q-3.8 -4 -5.4 -.4Z',
]

/** Moves and rotates a path with absolute coordinates to the head's position. */
function movePath(path: string, [x, y]: Point, degrees: number) {
  // Each pair is rotated around the head's centre first and moved afterwards. H, V or arc commands
  // would come out wrong, since their numbers are not plain points.
  const [sin, cos] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)]
  return path.replace(/(-?[\d.]+) (-?[\d.]+)/g, (_, px: string, py: string) =>
    at([x + Number(px) * cos - Number(py) * sin, y + Number(px) * sin + Number(py) * cos]),
  )
}

/**
 * Radii of 5.8 and 5 match the white discs that `drawAthlete` adds to the outline for basketball
 * and soccer. Sports without a case of their own get a small plain circle.
 */
function drawBall(sport: Sport, [x, y]: Point): string {
  const here = `transform="translate(${round(x)} ${round(y)}) rotate(-24)"`
  if (sport === 'Basketball')
    return `<g ${here} fill="none" stroke="#4A1E0C" stroke-width=".7"><circle r="5.8" fill="#EE7E30" stroke="none"/><path d="M-5.8 0H5.8M0 -5.8V5.8M-4 -4.2Q-.6 0 -4 4.2M4 -4.2Q.6 0 4 4.2"/></g>`
  if (sport === 'Soccer')
    return `<g ${here}><circle r="5" fill="#fff"/><path d="M0 -2L1.9 -.6L1.2 1.6H-1.2L-1.9 -.6ZM0 -5L1.8 -4.6L0 -3.4L-1.8 -4.6ZM4.9 -.8L4.6 1.8L3.4 .2ZM-4.9 -.8L-4.6 1.8L-3.4 .2ZM2.2 4.4L.6 5L1.8 3.2ZM-2.2 4.4L-.6 5L-1.8 3.2Z" fill="#1D2433"/></g>`
  if (sport === 'Football')
    return `<g ${here}><path d="M-6.6 0Q0 -6.6 6.6 0Q0 6.6 -6.6 0Z" fill="#8B4A2B"/><path d="M-2.4 -.8H2.4M-1.2 -1.6V0M0 -1.6V0M1.2 -1.6V0" stroke="#fff" stroke-width=".6"/></g>`
  return `<circle cx="${round(x)}" cy="${round(y)}" r="2.1" fill="${sport === 'Tennis' ? '#D8F04A' : '#fff'}"/>`
}

/** Bounding box of the shapes' end points, with a margin. */
function measure(shapes: Drawing['shapes']): Drawing['box'] {
  // Takes the last pair before the next command letter, which skips the control point of a Q and
  // the radii of an A. A disc contributes only its leftmost point, because its arcs are relative.
  const points = shapes.flatMap(([path]) =>
    [...path.matchAll(/[MLQA][^MLQAaZ]*?(-?[\d.]+) (-?[\d.]+)(?=[MLQAaZ])/g)].map(([, x, y]) => [Number(x), Number(y)] as const),
  )
  const [xs, ys] = [points.map(([x]) => x), points.map(([, y]) => y)]
  // The margins allow for curves and round ends that reach beyond the measured points.
  return { left: Math.min(...xs) - 2, top: Math.min(...ys) - 3, right: Math.max(...xs) + 3, bottom: Math.max(...ys) + 2 }
}
