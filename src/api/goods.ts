/** The mall's goods: lists, details, the catalogue and the user's favourites. */
import { request, type ApiResponse, type ApiRows, type Id, type NestedPage } from '@/core/request'
import { productListCall } from './productList'
import { path, type Amount, type SortOrder } from './values'

export interface ProductCard {
  id: Id
  prodName: string
  /** May be empty. */
  pic: string
  price: Amount
  /** The former price. */
  oriPrice?: Amount
  /** Points that the buyer earns. */
  refPoints?: number
  soldNum?: number
  /** How many users follow the goods. */
  follow?: number
  shopId?: Id
  /** Cloud warehouse only; 0 is out of stock. */
  totalStocks?: number
}

/** A stock-keeping unit. */
export interface Sku {
  id: Id
  /** Its goods, in the menus of takeout and life services. */
  prodId?: Id
  /** For each specification, in the order of the tree, "property id:value id;". */
  properties: string
  skuName: string
  prodName?: string
  price: Amount
  oriPrice?: Amount
  pic: string
  actualStocks: number
  /** Its shop, in the details of agents' goods. */
  storeId?: Id
}

export interface SkuValue {
  id: Id
  name: string
}

export interface SkuSpecification extends SkuValue {
  children: SkuValue[]
}

export interface ProductDetail {
  id: Id
  prodName: string
  pic: string
  /** Addresses of pictures and videos, joined with ",". */
  imgs: string
  /** HTML. */
  content?: string
  price: Amount
  oriPrice?: Amount
  soldNum?: number
  /** A notice to the buyer. */
  commonInfo?: string
  /** Whether the user has the goods among the favourites. */
  favorite?: boolean | number
  shopId: Id
  shopName: string
  shopLogo: string
  categoryId?: Id
  skuList: Sku[]
  skuTree: SkuSpecification[]
}

export interface ProductFilter {
  keywords?: string
  categoryId?: Id
  brandId?: Id
  shopId?: Id
  price?: SortOrder | null
  soldNum?: SortOrder | null
  points?: SortOrder
  pointNum?: number
  /** The lowest and the highest price: "0,200". */
  priceRange?: string
  tag?: Id
}

export interface ProductCategory {
  categoryId: Id
  categoryName: string
  parentId?: Id
  image?: string
  children?: ProductCategory[]
}

export interface Brand {
  id: Id
  brandName: string
}

export interface ProductCatalog {
  category: ProductCategory[]
  brands: Brand[]
}

export const listProducts = (filter: ProductFilter, pageNum: number, pageSize: number) =>
  request<ApiResponse<NestedPage<ProductCard>>>(productListCall(filter, pageNum, pageSize))

export const getProductDetail = (prodId: Id) => request<ApiResponse<ProductDetail>>({ url: path`/product/${prodId}` })

export const getProductCatalog = () => request<ApiResponse<ProductCatalog>>({ url: '/product/cache', headers: { isToken: false } })

/**
 * With a `shopId` it turns the favourite of one product on or off. Several goods go joined with ",": with `ignore`
 * they are added to the favourites, without it they are removed.
 */
export const favouriteProduct = (goods: { prodId: Id; shopId?: Id; ignore?: 1 }) =>
  request<ApiResponse>({ url: '/product/favourite', method: 'POST', data: goods })

export interface FavouriteFilter {
  prodName?: string
  time?: Id
  categoryId?: Id
  status?: Id
}

/** The goods' page opens with `id`, the favourite goes by `prodId`. */
export interface FavouriteProduct extends ProductCard {
  prodId: Id
  categoryId?: Id
  /** 3: off the shelf. */
  status?: Id
}

export const listFavouriteProducts = (filter: FavouriteFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<FavouriteProduct>>({
    url: path`/product/favourite/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })
