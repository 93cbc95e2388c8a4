/*
 * Runs the region functions against the full table `pca.json`, so the expected names and counts
 * depend on that data. A path found by name is passed on to the functions that format it for
 * storage, for a card shop or as a prompt. The last table of cases goes the other way and cuts
 * free text into regions by their endings.
 */
import { expect, test } from 'vitest'
import table from './pca.json'
import { buildRegions, findRegion, namesOf, regionPrompt, shopPlaceOf, splitRegionText } from './regions'

const regions = buildRegions(table)

const pick = (...names: string[]) => findRegion(regions, names)

test.each([
  [['北京市', '东城区'], { provinceName: '', cityName: '北京市', regionName: '东城区' }],
  [['广东省', '深圳市', '南山区'], { provinceName: '广东省', cityName: '深圳市', regionName: '南山区' }],
  [['重庆市', '县', '城口县'], { provinceName: '重庆市', cityName: '县', regionName: '城口县' }],
  [['香港特别行政区', '中西区'], { provinceName: '', cityName: '香港特别行政区', regionName: '中西区' }],
])('%j is stored as %o', (names, kept) => {
  const path = pick(...names)
  // `findRegion` stops at the first name it can't find, so the equal length proves that every name
  // matched. The empty `children` show that the path reaches a district.
  expect([path.length, path.at(-1)?.children, namesOf(path)]).toEqual([names.length, [], kept])
})

test('重庆市 groups its counties under one entry, 台湾省 lists its districts without cities', () => {
  expect(pick('重庆市', '县').at(-1)?.children).toHaveLength(12)
  expect(pick('台湾省')[0]?.children).toHaveLength(358)
  expect([regionPrompt([], -1), regionPrompt(pick('台湾省'), 0), regionPrompt(pick('北京市'), 0), regionPrompt(pick('广东省'), 0)]).toEqual(
    ['请选择省份/地区', '请选择城市', '请选择区/县', '请选择城市'],
  )
  // The empty first name matches no province, so the search ends at once although the later names
  // exist.
  expect(pick('', '北京市', '东城区')).toEqual([])
})

test.each([
  [['广东省', '深圳市', '南山区'], { provinceName: '广东省', cityName: '深圳市', regionName: '南山区', address: '广东省深圳市南山区' }],
  [['北京市', '东城区'], { provinceName: '北京市', cityName: '北京市', regionName: '东城区', address: '北京市市辖区东城区' }],
  [
    ['香港特别行政区', '中西区'],
    { provinceName: '香港特别行政区', cityName: '香港特别行政区', regionName: '中西区', address: '香港特别行政区中西区' },
  ],
])('the address of a card shop in %j', (names, place) => expect(shopPlaceOf(pick(...names))).toEqual(place))

// An ending earlier in the list wins: in "朝阳区新区路1号", "新区" is tried before "区", so the city is cut
// after "新区".
test.each([
  ['广东省深圳市南山区科技园1号', ['广东省', '深圳市', '南山区', '科技园1号']],
  ['新疆维吾尔自治区乌鲁木齐市天山区', ['新疆维吾尔自治区', '乌鲁木齐市', '天山区', '']],
  ['北京市东城区王府井大街1号', ['北京市', '东城区', '', '王府井大街1号']],
  ['北京市朝阳区新区路1号', ['北京市', '朝阳区新区', '', '路1号']],
  ['', ['', '', '', '']],
])('the map address "%s" is split into regions and detail', (text, parts) => {
  // Compares by position, so it relies on the order of the keys in the returned object: province,
  // city, region, detail.
  expect(Object.values(splitRegionText(text))).toEqual(parts)
})
