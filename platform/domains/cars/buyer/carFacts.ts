import type { UsedCarInfo, UsedCarParameters } from '@/api/cars'
import { seriesOf, type Car } from '../records/cars'
import { emissionStandard } from './search'

const orNone = (text: string) => text || '无'

/** The "档案" card of the detail page. */
export const archiveOf = ({ firstRegist, mileage, transfers, registEare }: Car) => ({
  上牌时间: firstRegist.slice(0, 7),
  表显里程: `${mileage}万公里`,
  过户次数: `${transfers ?? 0}次`,
  上牌地: registEare,
})

const displacementOf = (car: Car) => {
  const litres = seriesOf(car)?.displacement
  return litres ? `${litres.toFixed(1)}L` : '纯电'
}

export const headlineOf = (car: Car) => ({
  排量: displacementOf(car),
  变速箱: car.transmission,
  燃料类型: car.fuelType,
  座位数: `${car.seats}座`,
})

export const infoOf = (car: Car, now: number): UsedCarInfo => ({
  基本信息: {
    品牌: car.brandName,
    车型: car.series,
    年款: car.year,
    车身颜色: car.color,
    车身结构: car.structure,
    座位数: `${car.seats}座`,
  },
  牌证信息: {
    首次上牌: car.firstRegist,
    上牌地: car.registEare,
    过户次数: `${car.transfers ?? 0}次`,
    ...(car.transfers && { 上次过户: car.lastTransfers }),
    交强险到期: car.strongInsuranceTime,
    排放标准: emissionStandard(car, now),
  },
  车况信息: { 表显里程: `${car.mileage}万公里`, 事故记录: orNone(car.accident), 维保习惯: car.serviceHistory, 议价: car.bargaining },
})

/** Length, width, height and wheelbase in mm, weight in kg. */
const sizes: Record<string, [length: number, width: number, height: number, wheelbase: number, weight: number]> = {
  轿车: [4720, 1815, 1465, 2700, 1360],
  SUV: [4630, 1865, 1690, 2710, 1560],
  MPV: [4900, 1880, 1780, 2930, 1790],
  跑车: [4480, 1860, 1290, 2560, 1490],
  皮卡: [5340, 1930, 1860, 3140, 1980],
  越野车: [4780, 1940, 1880, 2800, 2140],
  旅行车: [4790, 1840, 1500, 2790, 1480],
}

/** An electric car has no engine, so its "发动机" group is null. */
export function parametersOf(car: Car): UsedCarParameters {
  const litres = seriesOf(car)?.displacement ?? 0
  const [length, width, height, wheelbase, weight] = sizes[car.structure] ?? sizes.轿车!
  const isLarge = litres >= 2.5
  const horsepower = litres ? Math.round(litres * 88) : 204
  const idsFor = (nth: number) => ({ id: car.id * 10 + nth, carId: car.id })
  return [
    { 车身: { ...idsFor(1), seat: car.seats, length, width, height, weight, wheelbase } },
    {
      变速箱: { ...idsFor(2), boxName: car.transmission, boxNum: litres ? (car.transmission === '手动挡' ? 6 : 8) : 1 },
      发动机: litres
        ? {
            ...idsFor(3),
            model: `LV${Math.round(litres * 10)}T`,
            displacement: `${litres.toFixed(1)}L`,
            inType: litres <= 2 ? '涡轮增压' : '自然吸气',
            arrange: isLarge ? 'V型' : '直列',
            cylinderNum: isLarge ? 6 : 4,
            valveNum: 4,
            valueModel: 'DOHC',
            horsepower,
            kw: Math.round(horsepower * 0.7355),
            kwRpm: '5500',
            nm: Math.round(litres * 160),
            nmRpm: '1800-4000',
            fuelMarking: car.fuelType === '柴油' ? '0号' : '92号',
            fuelType: '直喷',
            material: '铝合金',
          }
        : null,
    },
    {
      底盘转向: {
        ...idsFor(4),
        driveType: ['SUV', '越野车'].includes(car.structure) ? '前置四驱' : '前置前驱',
        body: car.structure === '越野车' ? '非承载式' : '承载式',
        frontSuspensionType: '麦弗逊式独立悬挂',
        rearSuspensionType: '多连杆独立悬挂',
        assistanceType: '电动助力',
      },
    },
  ]
}
