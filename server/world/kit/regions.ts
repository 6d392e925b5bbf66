/** Each province, then its cities: name, pinyin, latitude, longitude, districts. */
const ATLAS = `
北京
北京市 bei-jing 39.9 116.41 东城区 西城区 朝阳区 海淀区 丰台区 石景山区 通州区 昌平区 大兴区 顺义区
天津
天津市 tian-jin 39.08 117.2 和平区 河东区 河西区 南开区 河北区 红桥区 滨海新区
河北
石家庄市 shi-jia-zhuang 38.04 114.51 长安区 桥西区 新华区 裕华区
唐山市 tang-shan 39.63 118.18 路南区 路北区 丰润区
保定市 bao-ding 38.87 115.46 竞秀区 莲池区 满城区
山西
太原市 tai-yuan 37.87 112.55 小店区 迎泽区 杏花岭区 万柏林区
大同市 da-tong 40.08 113.3 平城区 云冈区 云州区
内蒙古
呼和浩特市 hu-he-hao-te 40.84 111.75 新城区 回民区 玉泉区 赛罕区
鄂尔多斯市 e-er-duo-si 39.61 109.78 东胜区 康巴什区
辽宁
沈阳市 shen-yang 41.8 123.43 和平区 沈河区 皇姑区 铁西区 浑南区
大连市 da-lian 38.91 121.61 中山区 西岗区 沙河口区 甘井子区
鞍山市 an-shan 41.11 122.99 铁东区 铁西区 立山区
吉林
长春市 chang-chun 43.82 125.32 南关区 宽城区 朝阳区 绿园区
吉林市 ji-lin 43.84 126.55 昌邑区 龙潭区 船营区
黑龙江
哈尔滨市 ha-er-bin 45.8 126.53 道里区 南岗区 道外区 香坊区
大庆市 da-qing 46.59 125.1 萨尔图区 龙凤区 让胡路区
上海
上海市 shang-hai 31.23 121.47 黄浦区 徐汇区 长宁区 静安区 普陀区 虹口区 杨浦区 闵行区 浦东新区
江苏
南京市 nan-jing 32.06 118.8 玄武区 秦淮区 建邺区 鼓楼区 江宁区
无锡市 wu-xi 31.49 120.31 梁溪区 滨湖区 锡山区 新吴区
苏州市 su-zhou 31.3 120.58 姑苏区 虎丘区 吴中区 相城区 昆山市
扬州市 yang-zhou 32.39 119.41 广陵区 邗江区 江都区
浙江
杭州市 hang-zhou 30.27 120.16 上城区 拱墅区 西湖区 滨江区 萧山区 余杭区
宁波市 ning-bo 29.87 121.55 海曙区 江北区 鄞州区 镇海区
温州市 wen-zhou 27.99 120.7 鹿城区 龙湾区 瓯海区
安徽
合肥市 he-fei 31.82 117.23 瑶海区 庐阳区 蜀山区 包河区
芜湖市 wu-hu 31.35 118.43 镜湖区 弋江区 鸠江区
福建
福州市 fu-zhou 26.07 119.3 鼓楼区 台江区 仓山区 晋安区
厦门市 xia-men 24.48 118.09 思明区 湖里区 集美区 海沧区
莆田市 pu-tian 25.45 119.01 城厢区 涵江区 荔城区
江西
南昌市 nan-chang 28.68 115.86 东湖区 西湖区 青山湖区 红谷滩区
赣州市 gan-zhou 25.83 114.93 章贡区 南康区 赣县区
山东
济南市 ji-nan 36.65 117.12 历下区 市中区 槐荫区 历城区
青岛市 qing-dao 36.07 120.38 市南区 市北区 崂山区 黄岛区
烟台市 yan-tai 37.46 121.45 芝罘区 福山区 莱山区
日照市 ri-zhao 35.42 119.53 东港区 岚山区
河南
郑州市 zheng-zhou 34.75 113.63 中原区 二七区 金水区 惠济区
洛阳市 luo-yang 34.62 112.45 老城区 西工区 涧西区 洛龙区
湖北
武汉市 wu-han 30.59 114.31 江岸区 江汉区 汉阳区 武昌区 洪山区
宜昌市 yi-chang 30.69 111.29 西陵区 伍家岗区 夷陵区
湖南
长沙市 chang-sha 28.23 112.94 芙蓉区 天心区 岳麓区 开福区 雨花区
株洲市 zhu-zhou 27.83 113.13 荷塘区 芦淞区 天元区
广东
广州市 guang-zhou 23.13 113.26 越秀区 荔湾区 海珠区 天河区 白云区 番禺区
深圳市 shen-zhen 22.54 114.06 罗湖区 福田区 南山区 宝安区 龙岗区 龙华区
珠海市 zhu-hai 22.27 113.58 香洲区 斗门区 金湾区
佛山市 fo-shan 23.02 113.12 禅城区 南海区 顺德区
广西
南宁市 nan-ning 22.82 108.37 兴宁区 青秀区 江南区 西乡塘区
桂林市 gui-lin 25.27 110.29 秀峰区 象山区 七星区
海南
海口市 hai-kou 20.04 110.2 秀英区 龙华区 琼山区 美兰区
三亚市 san-ya 18.25 109.51 海棠区 吉阳区 天涯区
重庆
重庆市 chong-qing 29.56 106.55 渝中区 沙坪坝区 九龙坡区 南岸区 北碚区
四川
成都市 cheng-du 30.57 104.07 锦江区 青羊区 金牛区 武侯区 成华区
绵阳市 mian-yang 31.47 104.68 涪城区 游仙区 安州区
贵州
贵阳市 gui-yang 26.65 106.63 南明区 云岩区 花溪区 观山湖区
遵义市 zun-yi 27.73 106.93 红花岗区 汇川区 播州区
云南
昆明市 kun-ming 25.04 102.71 五华区 盘龙区 官渡区 西山区
丽江市 li-jiang 26.86 100.23 古城区 永胜县
西藏
拉萨市 la-sa 29.65 91.17 城关区 堆龙德庆区 达孜区
陕西
西安市 xi-an 34.34 108.94 新城区 碑林区 莲湖区 雁塔区 未央区
宝鸡市 bao-ji 34.36 107.24 渭滨区 金台区 陈仓区
甘肃
兰州市 lan-zhou 36.06 103.83 城关区 七里河区 安宁区
青海
西宁市 xi-ning 36.62 101.78 城东区 城中区 城西区 城北区
宁夏
银川市 yin-chuan 38.49 106.23 兴庆区 西夏区 金凤区
新疆
乌鲁木齐市 wu-lu-mu-qi 43.83 87.62 天山区 沙依巴克区 新市区 水磨沟区
台湾
台北市 tai-bei 25.03 121.57 中正区 大安区 信义区
香港
香港 xiang-gang 22.32 114.17 中西区 湾仔区 油尖旺区 沙田区
澳门
澳门 ao-men 22.2 113.54 花地玛堂区 大堂区 嘉模堂区`

export interface Region {
  id: number
  /** 0 for a province. */
  pid: number
  name: string
}

export interface City extends Region {
  syllables: string[]
  latitude: number
  longitude: number
}

const regions: Region[] = []
export const cities: City[] = []

function add(name: string, pid: number) {
  const region = { id: regions.length + 1, pid, name }
  regions.push(region)
  return region
}

let provinceId = 0
for (const line of ATLAS.trim().split('\n')) {
  const [name = '', pinyin, latitude, longitude, ...districts] = line.split(' ')
  const region = add(name, pinyin ? provinceId : 0)
  if (!pinyin) provinceId = region.id
  else cities.push({ ...region, syllables: pinyin.split('-'), latitude: Number(latitude), longitude: Number(longitude) })
  for (const district of districts) add(district, region.id)
}

export const regionById = (id: unknown): Region | undefined => regions[Number(id) - 1]
export const regionsIn = (id: unknown) => regions.filter(region => region.pid === Number(id))

/** The six fields that records carry, from three ids; an unknown one is 0 and empty. */
export function placeByIds(provinceId: unknown, cityId: unknown, areaId: unknown) {
  const [province, city, area] = [provinceId, cityId, areaId].map(regionById)
  return {
    province_id: province?.id ?? 0,
    province_name: province?.name ?? '',
    city_id: city?.id ?? 0,
    city_name: city?.name ?? '',
    area_id: area?.id ?? 0,
    area_name: area?.name ?? '',
  }
}

/** As `placeByIds`, but by name, for seeds: `placeIn('杭州', '西湖区')`; without a district, the city's first. */
export function placeIn(cityName: string, district = '') {
  const city = cities.find(({ name }) => name.startsWith(cityName))
  const area = city && regionsIn(city.id).find(({ name }) => name.startsWith(district))
  if (!city || !area) throw Error(`No region ${cityName} ${district}`)
  return placeByIds(city.pid, city.id, area.id)
}

/** The nearest city, if one lies within about a hundred kilometres. */
export function cityAt(latitude: number, longitude: number) {
  const degreesTo = (city: City) => Math.hypot(city.latitude - latitude, city.longitude - longitude)
  return cities.filter(city => degreesTo(city) < 1).sort((a, b) => degreesTo(a) - degreesTo(b))[0]
}
